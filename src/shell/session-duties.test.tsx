import { stepAside } from '@browser/react-native/app-state';
import { mount, pause, unmount } from '@browser/react-native/testing';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { device, installDevice } from '@/device';
import { UiLocaleSync } from '@/features/account/ui-locale';
import { DIAGNOSTICS_ROUTE } from '@/features/diagnostics/outposts';
import { viewerMemory } from '@/features/viewers/viewer-memory';
import { KEY, ROUTE } from '@/features/viewers/wire';
import { adoptLexicon, holdMedia, i18n } from '@/foundation';
import { dismissModal, requestApprove } from '@/kit';
import { ROAM_ROUTE, roamPrefs } from '@/state';
import { FRAME, GRANT } from '@/state/session/session.fixture';
import { latePage } from './late-page';
import { SessionDuties } from './session-duties';
import { scriptedServices } from './shell.fixture';

const clash = latePage(async () => ({ default: () => <Text>Which settings count?</Text> }));
const ask = () => requestApprove({ title: 'Sure?', approveLabel: 'Yes', abortLabel: 'No', onApprove: () => {} });
const sees = (text: string) => vi.waitUntil(() => document.body.textContent?.includes(text));

test('a session has its settings, its language, its dialogs, its soundings and its guard, and leaves nothing', async () => {
  const { around, answers, ledger, routes } = scriptedServices();
  const meter = { abort: () => {} };
  installDevice({ ...device(), meter: meter as never });
  adoptLexicon({
    endpoints: { [ROAM_ROUTE]: 'settings', [ROUTE.roster]: 'viewers', [DIAGNOSTICS_ROUTE.outposts]: 'servers' },
    keys: { [KEY.number]: 'number' },
  });
  const settings = (own: object) => ({ data: { data: JSON.stringify({ 1: { appLanguage: 'es', ...own } }) } });
  Object.assign(answers, { settings: settings({}), viewers: { data: [{ number: 1 }] } });
  ledger.openPass(FRAME, GRANT);
  ledger.setViewer(1);
  await viewerMemory.keep({ number: 1, holder: 'ann', name: 'Ann', emblemUrl: null });
  await mount(
    around(
      <>
        <UiLocaleSync />
        <SessionDuties clash={clash} />
      </>,
    ),
  );
  await vi.waitUntil(() => i18n.language === 'es');
  ask();
  await sees('Sure?');

  // The line belongs to the film that plays.
  const filmEnds = holdMedia();
  await pause(100_000);
  expect(routes()).not.toContain('servers');
  filmEnds();
  await pause(60_000);
  expect(routes()).toContain('servers');
  answers.settings = settings({ timeFormat: '12h' });
  const back = stepAside(100);
  await pause(100);
  await back;
  await vi.waitUntil(() => roamPrefs.viewer().timeFormat === '12h');
  expect(document.body.textContent).not.toContain('Which settings count?');
  answers.settings = settings({ timeFormat: '12h', rewindIntrval: 30 });
  roamPrefs.patchViewer({ seekStepSec: 5 });
  // It waits for the answer to the question that is open.
  await vi.waitUntil(() => roamPrefs.clashes().length > 0);
  await pause(0);
  expect(document.body.textContent).not.toContain('Which settings count?');
  dismissModal();
  await sees('Which settings count?');
  ask();

  unmount();
  expect(i18n.language).toBe('en');
  await mount(around(<SessionDuties clash={clash} />));
  await sees('Which settings count?');
  expect(document.body.textContent).not.toContain('Sure?');

  ledger.closePass();
  await vi.waitUntil(() => viewerMemory.peek() === null);
  unmount();
});
