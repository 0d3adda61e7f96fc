export type * from './showing.types';
