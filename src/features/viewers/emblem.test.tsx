import { mount } from '@browser/react-native/testing';
import { useEffect } from 'react';
import { expect, test } from 'vitest';
import { type CachedPictureProps, installDevice } from '@/device';
import { fakeDevice } from '@/device/fake-device';
import { personaFromEnv } from '@/foundation';
import { PaletteProvider } from '@/kit';
import { ViewerEmblem } from './emblem';

function Lost({ onError }: CachedPictureProps) {
  useEffect(() => onError?.(), [onError]);
  return null;
}

test('a viewer whose picture can’t be loaded is drawn like one without', async () => {
  installDevice(fakeDevice({ pictures: { ...fakeDevice().pictures, View: Lost } }));
  const host = await mount(
    <PaletteProvider colors={personaFromEnv({}).colors} isTV>
      <ViewerEmblem size={100} url="https://a.test/robin.jpg" name="Robin" viewerNumber={1} />
    </PaletteProvider>,
  );
  await expect.poll(() => host.textContent).toBe('R');
});
