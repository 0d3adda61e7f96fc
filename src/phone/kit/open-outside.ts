import { Linking } from 'react-native';

/** Opens an address of the web outside of the application; any other kind of address is left alone. */
export function openOutside(url: string): void {
  if (/^https?:\/\//i.test(url.trim())) void Linking.openURL(url.trim()).catch(() => {});
}
