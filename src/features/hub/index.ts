// Catalogue lists without their screens.
export * from './copy';
export * from './list-records';
export * from './overrides';
export * from './play-tallies';
export * from './queries';
export * from './requests';
export * from './runtime-text';
