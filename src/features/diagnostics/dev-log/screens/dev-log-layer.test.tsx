import { focused, mount, press, seek } from '@browser/react-native/testing';
import { expect, test } from 'vitest';
import { adoptTranslations, bootI18n } from '@/foundation';
import { TVPage } from '@/lounge/tv-page';
import { DEV_LOG_COPY } from '../copy';
import DevLogLayer from './dev-log-layer';

bootI18n('en');
adoptTranslations({ en: { [DEV_LOG_COPY.copy]: 'Copy', [DEV_LOG_COPY.sentToLog]: 'Sent to log' } });

test('the remote stays on a button whose title tells what it has done', async () => {
  await mount(
    <TVPage>
      <DevLogLayer />
    </TVPage>,
  );
  await seek('Copy', 'ArrowLeft');
  await press('Enter');
  expect(focused()).toBe('Sent to log');
});
