import { useEffect, useRef, useState } from 'react';
import { AppState } from 'react-native';
import { isTelevision } from '@/device';
import type { PlayEngine } from '../playback.types';
import { keepsNotice, playsAway } from './away-rules';

/** Whether the surface plays on behind other applications, and whether the system shows its controls meanwhile. */
export function useAwayPlay(facts: { wanted?: boolean; engine: PlayEngine; audio?: boolean }) {
  const away = playsAway({ wanted: facts.wanted, phone: !isTelevision(), engine: facts.engine, audio: facts.audio });
  const [behind, setBehind] = useState(false);
  const shown = useRef(false);
  useEffect(() => {
    if (!away) return undefined;
    const listener = AppState.addEventListener('change', (state) => setBehind(state === 'background'));
    return () => listener.remove();
  }, [away]);
  const startable = !away || (!behind && AppState.currentState !== 'background');
  shown.current = keepsNotice({ shown: shown.current, away, startable });
  return { away, notice: shown.current };
}
