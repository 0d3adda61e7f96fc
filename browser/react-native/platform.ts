import { Platform as Page } from 'react-native-web';

type Choices = Record<string, unknown>;

/** To the client this is the television that it will run on; ready-made packages are told that it is a page. */
export const Platform = {
  ...Page,
  OS: 'android',
  Version: 34,
  isTV: true,
  isTVOS: false,
  isTesting: false,
  select: (choices: Choices) => choices.android ?? choices.native ?? choices.default,
};
