import { AppState, Dimensions, Platform, StyleSheet } from 'react-native';
import { expect, test } from 'vitest';

test('plain rules can load the module where there is no page', () => {
  expect(Platform.select({ android: 1, default: 2 })).toBe(1);
  expect(Dimensions.get('window')).toMatchObject({ width: 1920, height: 1080 });
  expect(AppState.currentState).toBe('active');
  expect(StyleSheet.flatten([{ width: 1 }, { width: 2 }])).toEqual({ width: 2 });
});
