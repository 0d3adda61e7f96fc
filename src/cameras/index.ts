// The camera mode.
export * from './member-book';
export * from './snapshots';
export * from './vitals';
