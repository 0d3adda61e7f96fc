import type { ImageSourcePropType } from 'react-native';
import logo from './logo.png';

/** A packaged picture is whatever the bundler makes of it: a number on the device, an address in a browser. */
export const brandLogo = logo as unknown as ImageSourcePropType;
