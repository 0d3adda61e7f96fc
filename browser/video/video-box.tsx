import { type Ref, useEffect, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { View } from 'react-native-web';
import { CaptionLayer } from './captions';
import { type StreamEvents, StreamPlayer } from './stream-player';

const FILL = { position: 'absolute', inset: 0, width: '100%', height: '100%' } as const;
const CAPTIONS = {
  position: 'absolute',
  left: '8%',
  right: '8%',
  bottom: 0,
  textAlign: 'center',
  color: 'white',
  fontFamily: 'system-ui, sans-serif',
  lineHeight: 1.35,
  pointerEvents: 'none',
} as const;

export interface Screen {
  player: StreamPlayer;
  captions: CaptionLayer;
}

/** A player with its video element and its captions. It is made when the box is mounted, before any other effect. */
export function useScreen(events: StreamEvents) {
  const [video] = useState(() => document.createElement('video'));
  const [text] = useState(() => document.createElement('div'));
  const [screen] = useState<Screen>(() => {
    const captions = new CaptionLayer(video, text);
    return { player: new StreamPlayer(video, captions, events), captions };
  });
  useEffect(() => () => screen.player.close(), [screen]);
  const [keep] = useState(
    (): Ref<HTMLElement> => (box) => {
      if (!box || video.isConnected) return;
      Object.assign(video.style, FILL);
      Object.assign(text.style, CAPTIONS);
      box.append(video, text);
    },
  );
  return { screen, keep };
}

export function VideoBox({ keep, style }: { keep: Ref<HTMLElement>; style: StyleProp<ViewStyle> }) {
  return <View ref={keep} style={[style, { overflow: 'hidden' }]} />;
}
