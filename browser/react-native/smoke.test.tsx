import { createRoot } from 'react-dom/client';
import { Text } from 'react-native';
import { expect, test } from 'vitest';

test('a text is drawn', async () => {
  const host = document.createElement('div');
  document.body.append(host);
  createRoot(host).render(<Text>hello</Text>);
  await expect.poll(() => host.textContent).toBe('hello');
});
