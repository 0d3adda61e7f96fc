// The ports through which the client reaches the machine.
export * from './device';
