import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { adoptTranslations, applyUiLocale, bootI18n, useTexts } from './i18n';

let drawn = 0;

function Line() {
  const t = useTexts();
  drawn += 1;
  return `${t('qeqfspvp')} ${t('qnew')}`;
}

test('texts on a screen follow the language and what the service adds, and nothing else redraws them', async () => {
  (globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;
  bootI18n('en');
  const place = document.createElement('p');
  const root = createRoot(place);
  await act(async () => root.render(<Line />));
  expect(place.textContent).toBe('OK qnew');
  await act(async () => adoptTranslations({ en: { qnew: 'new' } }));
  expect(place.textContent).toBe('OK new');
  await act(async () => applyUiLocale('es'));
  expect(place.textContent).toBe('Aceptar new');
  const before = drawn;
  await act(async () => adoptTranslations({ en: { qnew: 'new' } }));
  expect(drawn).toBe(before);
  await act(async () => root.unmount());
});
