import { focusedElement, mount, press, type } from '@browser/react-native/testing';
import { useState } from 'react';
import { expect, test } from 'vitest';
import { TVPage } from '../tv-page';
import { LoungePressField } from './press-field';

function Form() {
  const [text, setText] = useState('');
  return (
    <TVPage>
      <LoungePressField value={text} onChangeText={setText} placeholder="Name" />
      <LoungePressField value="" onChangeText={() => {}} placeholder="Town" />
    </TVPage>
  );
}

test('a field is marked while the remote is on it and while it is typed into', async () => {
  const page = await mount(<Form />);
  const [name, town] = page.querySelectorAll<HTMLElement>('[role=button]');
  const marks = () => [name, town].map((field) => getComputedStyle(field as HTMLElement).borderTopColor);
  const [lit, plain] = marks();
  expect(lit).not.toBe(plain);
  await press('Enter');
  await type('Ann');
  expect([focusedElement()?.tagName, ...marks()]).toEqual(['INPUT', lit, plain]);
  await press('ArrowDown');
  expect(marks()).toEqual([plain, lit]);
});
