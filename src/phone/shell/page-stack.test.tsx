import { back, isShown, mount, tap } from '@browser/touch/testing';
import { Pressable, Text } from 'react-native';
import { expect, test } from 'vitest';
import { usePageStack } from './page-stack';
import { pushLayer } from './stack';

function Host() {
  const { tab, layers, ways } = usePageStack<string, { name: string }>('home');
  const open = (name: string) => ways.change((stack) => pushLayer(stack, { name }));
  const presses = {
    film: () => open('film'),
    player: () => open('projector'),
    films: () => ways.land('films'),
    // The end of a film and a touch at the same moment.
    twice: () => {
      ways.leave();
      ways.leave();
    },
  };
  return (
    <>
      <Text>{[tab, ...layers.map(({ name }) => name)].join(' > ')}</Text>
      {Object.entries(presses).map(([name, press]) => (
        <Pressable key={name} onPress={press}>
          <Text>{name}</Text>
        </Pressable>
      ))}
    </>
  );
}

test('a page that closes twice closes no other; back closes the pages one by one, then leads to the first tab', async () => {
  await mount(<Host />);
  for (const name of ['films', 'film', 'player', 'film']) await tap(name);
  expect(isShown('films > film > projector')).toBe(true);
  await tap('twice');
  expect(isShown('films > film')).toBe(true);
  await back();
  expect(isShown('films')).toBe(true);
  await back();
  expect(isShown('home')).toBe(true);
});
