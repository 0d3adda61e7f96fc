// What ready-made packages import from `react-native`.
export * from 'react-native-web';
