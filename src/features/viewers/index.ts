// Who is watching, and what they picked.
export * from './choose';
export * from './picks';
export * from './viewer-gate';
