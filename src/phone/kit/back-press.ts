import { useEffect } from 'react';
import { BackHandler } from 'react-native';
import { useLatest } from '@/foundation';
import { useInFront } from '@/kit';

/**
 * The phone's back key, while this is on the screen. The newest is asked first; true takes the press. It registers once:
 * a covered page that came again would take the key from the one above.
 */
export function useBackPress(take: () => boolean): void {
  const latest = useLatest({ take, front: useInFront() });
  useEffect(() => {
    const listener = BackHandler.addEventListener(
      'hardwareBackPress',
      () => latest.current.front && latest.current.take(),
    );
    return () => listener.remove();
  }, [latest]);
}
