export * from './developer-view';
