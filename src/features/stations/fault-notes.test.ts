import { expect, test } from 'vitest';
import { liveFault, liveSnagWhere } from './fault-notes';

const fault = new Error('down');

test.each([
  ['the categories of the guide', liveSnagWhere('listings', fault, fault), 'live-listings-lineup'],
  ['its channels', liveSnagWhere('listings', null, fault), 'live-listings'],
  ['nothing that tells', liveSnagWhere('listings', null, undefined), 'live-listings-lineup'],
  ['a page of channels', liveSnagWhere('stations', fault), 'live-stations'],
])('a report names what failed: %s', (_, where, name) => {
  expect(where).toBe(name);
});

test('a failure without a fault is the same one at each draw, or each draw would file a report', () => {
  expect([liveFault(false, fault), liveFault(true, null, fault)]).toEqual([null, fault]);
  expect(liveFault(true, null)).toBe(liveFault(true));
});
