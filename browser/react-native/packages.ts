// What ready-made packages import from `react-native` beyond react-native-web: names that only native builds use.
export * from 'react-native-web';

export const TurboModuleRegistry = {
  get: () => null,
  getEnforcing: (name: string) => {
    throw new Error(`${name} exists in native builds only`);
  },
};

export const codegenNativeComponent = (name: string) => name;

export const codegenNativeCommands = () => ({});
