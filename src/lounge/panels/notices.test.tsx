import { focused, mount, press } from '@browser/react-native/testing';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { bootI18n } from '@/foundation/texts/i18n';
import type { FocusNode } from '@/kit/cards/tile-focus';
import { Focusable } from '@/kit/controls/focusable';
import { LOUNGE_RETRY_KEY } from '../copy';
import { TVPage } from '../tv-page';
import { LoungeRetry } from './notices';

bootI18n();
const onRetry = vi.fn();

function Page() {
  const [tab, setTab] = useState<FocusNode | null>(null);
  const targets = useMemo(() => (tab ? [tab] : undefined), [tab]);
  return (
    <TVPage>
      <View style={{ flexDirection: 'row' }}>
        <Focusable ref={setTab} accessibilityLabel="tab" style={{ width: 100, height: 50 }} />
        <Focusable accessibilityLabel="nearer" style={{ width: 1800, height: 50 }} />
      </View>
      <View style={{ height: 800 }}>
        <LoungeRetry text="It failed." preferred onRetry={onRetry} upTargets={targets} />
      </View>
    </TVPage>
  );
}

test('a failed page offers its retry, and up leads to the tabs that it names', async () => {
  await mount(<Page />);
  expect(focused()).toBe(LOUNGE_RETRY_KEY);
  await press('Enter');
  expect(onRetry).toHaveBeenCalledTimes(1);
  await press('ArrowUp');
  expect(focused()).toBe('tab');
});
