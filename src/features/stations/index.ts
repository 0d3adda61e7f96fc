export * from './launch-at-start';
export * from './showings';
export * from './station-queries';
