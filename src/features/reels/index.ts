// Films and series without their screens, which are loaded when first shown.
export * from './browse';
export * from './card-seeds';
export * from './chapter-neighbours';
export * from './detail-queries';
export * from './detail-requests';
export * from './detail-wire';
export * from './patches';
export * from './play-labels';
export * from './position-log';
export * from './projector-report';
export type * from './records.types';
export * from './state';
export * from './title-routes';
export * from './tv-layout';
export * from './tv-text';
export * from './use-chapter-neighbours';
export * from './warm-up';
export * from './watch-rules';
