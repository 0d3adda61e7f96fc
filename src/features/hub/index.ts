// Catalogue lists without their screens.
export * from './list-records';
export * from './overrides';
export * from './queries';
export * from './requests';
