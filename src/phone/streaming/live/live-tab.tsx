import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Palette, usePaletteStyles } from '@/kit';
import { MastheadActions } from '@/phone/kit/masthead-actions';
import SportsBoard, { type SportsBoardProps } from '../fixtures/sports-board';
import { useSportsMasthead } from '../fixtures/sports-masthead';
import StationsTab, { type LiveSection, type StationsTabProps } from './stations-tab';

type LiveTabProps = Omit<StationsTabProps, 'sports' | 'onSection' | 'corner'> &
  Pick<SportsBoardProps, 'onPlay' | 'openSport'>;

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({ corner: { flexDirection: 'row', marginLeft: -spacing(4), marginRight: spacing(3) } });
}

/** Channels and sport. What can be done with the sport stands beside the search while it is shown. */
export default function LiveTab({ onPlay, openSport, ...stations }: LiveTabProps) {
  const styles = usePaletteStyles(makeStyles);
  const [section, setSection] = useState<LiveSection>('stations');
  const onSport = section === 'sport';
  const { actions, filterOpen, closeFilter, onFilterActive } = useSportsMasthead(onSport);
  const drawSport = useCallback(
    (words: string) => (
      <SportsBoard
        words={words}
        onPlay={onPlay}
        openSport={openSport}
        filterOpen={filterOpen}
        onCloseFilter={closeFilter}
        onFilterActive={onFilterActive}
        floatRoom={stations.floatRoom}
      />
    ),
    [onPlay, openSport, filterOpen, closeFilter, onFilterActive, stations.floatRoom],
  );
  return (
    <StationsTab
      {...stations}
      sports={drawSport}
      onSection={setSection}
      corner={
        onSport && (
          <View style={styles.corner}>
            <MastheadActions actions={actions} />
          </View>
        )
      }
    />
  );
}
