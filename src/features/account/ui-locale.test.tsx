import { drawn, mount, press } from '@browser/react-native/testing';
import { Pressable, Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { installDevice } from '@/device';
import { fakeDevice, fakeStore } from '@/device/fake-device';
import { bootI18n, i18n } from '@/foundation';
import { UiLocaleSync, useUiLocale } from './ui-locale';

function Choice() {
  const { current, setLanguage } = useUiLocale();
  return (
    <Pressable onPress={() => setLanguage(current === 'ru' ? 'es' : null)}>
      <Text>{current ?? 'device'}</Text>
    </Pressable>
  );
}

test("the television's own language comes back at the next start, until it follows the device again", async () => {
  const store = fakeStore({ '@tarn/ui-language': 'ru' });
  installDevice(fakeDevice({ store }));
  bootI18n('en');
  const host = await mount(
    <>
      <UiLocaleSync />
      <Choice />
    </>,
  );
  await vi.waitUntil(() => i18n.language === 'ru');
  await press('Enter');
  expect([host.textContent, i18n.language, ...store.values.values()]).toEqual(['es', 'es', 'es']);
  await press('Enter');
  await drawn();
  expect([host.textContent, i18n.language, store.values.size]).toEqual(['device', 'en', 0]);
});
