// The device's language and the account's own services.
export * from './ui-locale';
