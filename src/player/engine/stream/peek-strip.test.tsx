import { mount } from '@browser/react-native/testing';
import { Text, View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { type CachedPictureProps, installDevice } from '@/device';
import { fakeDevice, fakeReply } from '@/device/fake-device';
import { personaFromEnv } from '@/foundation/persona';
import { PaletteProvider } from '@/kit/palette/palette';
import { PeekStrip } from './peek-strip';
import { usePeek } from './peeks';

const TRACK = 'https://play.test/thumbs.vtt';
const { colors } = personaFromEnv({});

function Picture({ source, style }: CachedPictureProps) {
  return (
    <View style={style} testID="sheet">
      <Text>{source.headers?.Referer}</Text>
    </View>
  );
}

function Bar({ url, framed }: { url: string | null; framed: boolean }) {
  const frames = usePeek(url, framed);
  return (
    <View style={{ marginTop: 500, width: 900, height: 10 }} testID="bar">
      <PeekStrip frames={frames} sec={15} fraction={0.5} barWidth={900} tile={{ width: 320, height: 180 }} />
    </View>
  );
}

test('thumbnails are asked for after the first picture, and stand over their place on the bar', async () => {
  const cue = (at: number) => `00:${at}0.000 --> 00:${at + 1}0.000\nsheet.jpg#xywh=${at * 160},0,160,90\n`;
  const send = vi.fn(async () => fakeReply(200, `WEBVTT\n\n${[0, 1, 2].map(cue).join('\n')}`));
  const { pictures } = fakeDevice();
  const size = async () => ({ width: 480, height: 90 });
  installDevice(fakeDevice({ send, pictures: { ...pictures, View: Picture, size } }));
  const draw = (url: string | null, framed: boolean) =>
    mount(
      <PaletteProvider colors={colors} isTV>
        <Bar url={url} framed={framed} />
      </PaletteProvider>,
    );
  const page = await draw(TRACK, false);
  expect(send).not.toHaveBeenCalled();
  await draw(TRACK, true);
  const sheets = () => [...page.querySelectorAll<HTMLElement>('[data-testid=sheet]')];
  await vi.waitFor(() => expect(sheets()).toHaveLength(3));
  const bar = page.querySelector('[data-testid=bar]')?.getBoundingClientRect() as DOMRect;
  const [, middle] = sheets().map((sheet) => sheet.parentElement?.getBoundingClientRect() as DOMRect);
  expect([middle?.width, middle?.height, bar.top - (middle?.bottom ?? 0)]).toEqual([320, 180, 6]);
  expect((middle?.left ?? 0) + 160).toBe(bar.left + 450);
  await vi.waitFor(() => expect(sheets()[1]).toHaveStyle({ left: '-320px', width: '960px', height: '180px' }));
  expect(sheets()[1]?.textContent).toBe('https://play.test/');

  // Another attempt on the same link shows them without asking again.
  await draw(TRACK, false);
  expect(sheets()).toHaveLength(3);
  await draw(`${TRACK}?2`, false);
  expect(sheets()).toHaveLength(0);
  expect(send).toHaveBeenCalledTimes(1);
});
