// `react-native` for a television in a browser.
export * from './packages';
