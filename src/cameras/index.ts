// The camera mode's accounts on this device.
export * from './member-book';
