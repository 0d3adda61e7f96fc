import { Platform as Television } from '../react-native/platform';

/** The same system in another hand. */
export const Platform = { ...Television, isTV: false };
