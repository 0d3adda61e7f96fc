import { drawn, focused, mount, pause, press, type } from '@browser/react-native/testing';
import { expect, test, vi } from 'vitest';
import { i18n } from '@/foundation';
import { scriptedServices } from '../shell.rig';
import { LoungeSigninPage, type LoungeSigninPageProps } from './sign-in-page';

const POLL_MS = 40;
const TICKET = { code: 'abc123', token: 'one' };
const NEW_CODE = 'New code';
const WRONG = 'Incorrect username or password.';

async function open(answers: Record<string, unknown>, own: Partial<LoungeSigninPageProps> = {}) {
  const script = scriptedServices(answers);
  const onCredentials = vi.fn<LoungeSigninPageProps['onCredentials']>(async () => false);
  const renderQr = vi.fn(() => null);
  await mount(
    script.around(
      <LoungeSigninPage
        onCredentials={onCredentials}
        unitUuid="unit-1"
        pollIntervalMs={POLL_MS}
        marqueName=""
        storedSignin={null}
        renderQr={renderQr}
        {...own}
      />,
    ),
  );
  const asked = (route: string) => script.sent.filter(({ url }) => url.endsWith(`/${route}`));
  return { ...script, onCredentials, renderQr, asked };
}

const sees = (text: string) => document.body.textContent.includes(text);
const button = (name: string) => document.querySelector(`[aria-label="${name}"]`);

test.each([
  ['an answer without a code', { code: '', token: 'one' }],
  ['a service that gives no codes', 404],
])('%s leads to the other way in, and to a new code, which the form reaches with "left"', async (_, code) => {
  const { answers, asked } = await open({ code, auth: 404 });
  await vi.waitUntil(() => sees('You can sign in with your username and password.'));
  expect(document.querySelector('[role="progressbar"]')).toBeNull();
  expect(focused()).toBe('Username');
  await press('ArrowLeft');
  expect(focused()).toBe(NEW_CODE);
  answers.code = TICKET;
  await press('Enter');
  await vi.waitUntil(() => button(TICKET.code));
  expect(button(NEW_CODE)).toBeNull();
  expect(asked('code').map(({ body }) => body)).toEqual(
    Array(2).fill({ device_identifier: 'unit-1', device_name: 'TV' }),
  );
  await vi.waitUntil(() => focused() === 'Username');
});

test('a code that has expired stays until a new one is asked for; then only the new one is polled', async () => {
  const { answers, asked } = await open({ code: TICKET, auth: 404 });
  await vi.waitUntil(() => asked('auth').length > 2);
  expect(button(NEW_CODE)).toBeNull();
  answers.auth = 410;
  await vi.waitUntil(() => button(NEW_CODE));
  expect(sees(i18n.t('q8a7tzh4'))).toBe(true);
  expect(button(TICKET.code)).not.toBeNull();
  answers.code = { code: 'xyz789', token: 'two' };
  await press('ArrowLeft', 'Enter');
  answers.auth = 404;
  await vi.waitUntil(() => button('xyz789'));
  const before = asked('auth').length;
  await vi.waitUntil(() => asked('auth').length > before + 1);
  expect(
    new Set(
      asked('auth')
        .slice(before)
        .map(({ headers }) => headers['X-AUTH-TOKEN']),
    ),
  ).toEqual(new Set(['two']));
});

test('a fault and its way out stay while the service is asked again', async () => {
  const slow = (answer: number) => () => new Promise((done) => setTimeout(done, POLL_MS, answer));
  const { asked } = await open({ code: TICKET, auth: slow(500) });
  await vi.waitUntil(() => button(NEW_CODE));
  await press('ArrowLeft');
  const polls = asked('auth').length;
  await vi.waitUntil(() => asked('auth').length > polls + 2);
  expect(focused()).toBe(NEW_CODE);
});

test('what the phone hands over goes to sign-in once', async () => {
  const ann = { username: 'ann', password: 'secret' };
  const { onCredentials, asked, deps } = await open({ code: TICKET, auth: ann });
  await vi.waitUntil(() => sees(WRONG));
  const polls = asked('auth').length;
  await pause(3 * POLL_MS);
  expect(onCredentials.mock.calls).toEqual([['ann', 'secret']]);
  expect(asked('auth')).toHaveLength(polls);
  expect(button(NEW_CODE)).not.toBeNull();
  // A password must not outlive its use.
  await press('ArrowLeft', 'Enter');
  await vi.waitUntil(
    () => !JSON.stringify(deps.queryClient.getQueryCache().findAll({ type: 'inactive' })).includes('secret'),
  );
});

test('typing signs in once, draws no code anew and says what went wrong in the language of the page', async () => {
  let answer: (ok: boolean) => void = () => {};
  const onCredentials = vi.fn(() => new Promise<boolean>((done) => (answer = done)));
  const { renderQr } = await open({ code: TICKET, auth: 404 }, { onCredentials });
  await vi.waitUntil(() => button(TICKET.code));
  await press('ArrowDown', 'ArrowDown');
  expect(focused()).toBe('Sign in');
  await press('Enter');
  expect(onCredentials).not.toHaveBeenCalled();

  await press('ArrowUp', 'ArrowUp', 'Enter');
  const codes = renderQr.mock.calls.length;
  await type(' ann');
  // "Next" leads to the password.
  await press('Enter');
  await type('secret');
  expect(renderQr.mock.calls).toHaveLength(codes);
  await press('Enter', 'ArrowDown', 'Enter');
  expect(onCredentials.mock.calls).toEqual([[' ann', 'secret']]);

  answer(false);
  await vi.waitUntil(() => sees(WRONG));
  expect(focused()).toBe('Sign in');
  await press('ArrowDown', 'Enter');
  await vi.waitUntil(() => focused() === 'Device default');
  await press('ArrowDown', 'ArrowDown', 'Enter');
  await vi.waitUntil(() => focused() === 'Русский' && !sees('Español'));
  expect(sees(i18n.t('qiii7ctl', { lng: 'ru' }))).toBe(true);
  await press('Enter', 'ArrowUp', 'ArrowUp', 'Enter');
  await drawn();
  expect(sees(WRONG)).toBe(true);
});
