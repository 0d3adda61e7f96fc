// Who is watching, and what they picked.
export * from './picks';
export * from './viewer-gate';
