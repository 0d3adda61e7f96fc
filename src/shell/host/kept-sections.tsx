import { memo, type ReactNode, useContext, useRef, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { FocusPrimingContext } from '@/kit';
import { KeptShownContext, LoungeCoverScope, LoungeSpotContext } from '@/lounge';
import { keptWaking, type RailSpot } from './kept-state';

const never = () => false;

interface KeptSectionProps {
  shown: boolean;
  covered: boolean;
  rail: RailSpot;
  children: ReactNode;
}

/** A section that stays mounted while hidden; hidden or covered it takes no part in focus. */
export const KeptSection = memo(
  function KeptSection({ shown, covered, rail, children }: KeptSectionProps) {
    const atRail = useSyncExternalStore(rail.subscribe, shown ? rail.atRail : never);
    const last = useRef({ shown, waking: false });
    const waking = keptWaking(last.current.waking, last.current.shown, shown, atRail);
    last.current = { shown, waking };
    const primed = useContext(FocusPrimingContext);
    const spots = useContext(LoungeSpotContext);
    return (
      <View collapsable={false} removeClippedSubviews style={shown && !covered ? styles.shown : styles.hidden}>
        <LoungeCoverScope covered={covered || !shown}>
          <FocusPrimingContext.Provider value={shown && primed && !waking}>
            <KeptShownContext.Provider value={shown}>
              <LoungeSpotContext.Provider value={shown ? spots : null}>{children}</LoungeSpotContext.Provider>
            </KeptShownContext.Provider>
          </FocusPrimingContext.Provider>
        </LoungeCoverScope>
      </View>
    );
  },
  (before, after) => !before.shown && !after.shown,
);

const styles = StyleSheet.create({ shown: { flex: 1 }, hidden: { display: 'none' } });
