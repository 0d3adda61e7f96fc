import { expect, test } from 'vitest';
import { loginTokenFromUrl } from './login-link';

const HOME = { scheme: ' Shore', host: 'Site.test ' };
const TOKEN = 'Ab3_-'.repeat(8);

test.each([
  [`https://site.test/?loginToken=${TOKEN}`, true],
  [` HTTPS://WWW.SITE.TEST?a=b&loginToken&loginToken=${TOKEN}#loginToken=no `, true],
  [`shore:///any/way/at/all?loginToken=${TOKEN}`, true],
  [`shore://open?loginToken=${TOKEN.replace('A', '%41')}`, true],
  [`https://site.test/in?loginToken=${TOKEN}`, false],
  [`https://site.test:8443/?loginToken=${TOKEN}`, false],
  [`https://ann@site.test/?loginToken=${TOKEN}`, false],
  [`https://elsewhere.test/?loginToken=${TOKEN}`, false],
  [`http://site.test/?loginToken=${TOKEN}`, false],
  [`https://site.test/?logintoken=${TOKEN}`, false],
  [`https://site.test/#?loginToken=${TOKEN}`, false],
  [`shore://open?loginToken=short&loginToken=${TOKEN}`, false],
  [`shore://open?loginToken=${TOKEN.slice(1)}`, false],
  [`shore://open?loginToken=${'a'.repeat(4097)}`, false],
  [`shore://open?loginToken=${TOKEN}.`, false],
  [`shore://open?loginToken=${TOKEN}%4`, false],
  [`loginToken=${TOKEN}`, false],
])('%s', (link, signsIn) => {
  expect(loginTokenFromUrl(link, HOME)).toBe(signsIn ? TOKEN : null);
});

test('a brand without link settings is opened by no link', () => {
  const nowhere = { scheme: '', host: '' };
  for (const link of [null, `https:///?loginToken=${TOKEN}`, `shore://?loginToken=${TOKEN}`])
    expect(loginTokenFromUrl(link, nowhere)).toBeNull();
});
