export * from './play-targets';
export * from './saga-marks';
export * from './watch-marks';
