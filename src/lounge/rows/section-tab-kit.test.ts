import { expect, test } from 'vitest';
import { tabEvents, tabNeighbours } from './section-tab-kit';

test.each([
  ['the first leads to the left', 0, { left: 1, right: 2, down: 3 }, [1, undefined, 3]],
  ['one between leads only down', 1, { left: 1, right: 2, down: 3 }, [undefined, undefined, 3]],
  ['the last leads to the right', 2, { left: 1, right: 2, holdRight: true }, [undefined, 2, undefined]],
  ['the last holds focus when nothing is there', 2, { holdRight: true }, [undefined, 9, undefined]],
  ['or lets it go', 2, {}, [undefined, undefined, undefined]],
])('of three tabs %s', (_, index, edges, [left, right, down]) => {
  expect(tabNeighbours(index, 3, 9, edges)).toEqual({
    nextFocusLeft: left,
    nextFocusRight: right,
    nextFocusDown: down,
  });
});

test('a tab knows of its focus before the host does', () => {
  const told: unknown[] = [];
  const events = tabEvents(
    () => told.push('pick'),
    (focused) => told.push(focused),
    (place) => told.push(place),
  );
  events.onFocus();
  events.onPress();
  events.onBlur();
  expect(told).toEqual([true, 'tabs', 'pick', false, 'content']);
});
