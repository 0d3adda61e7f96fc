// The device's language and the account's own services.
export * from './prefs-slot';
export * from './ui-locale';
