import { StyleSheet, View } from 'react-native';
import { SIGHT_COPY, WALL_COPY } from '@/cameras/copy';
import { useSights } from '@/cameras/ledger';
import type { Sight } from '@/cameras/sights.types';
import { useVitalsProbe } from '@/cameras/vitals-probe';
import { twoDigits, useTexts } from '@/foundation';
import { Button, IconTile, Page, type Palette, Spinner, StyledText, UnpluggedState, usePaletteStyles } from '@/kit';
import { IconPress } from '@/phone/kit/icon-press';
import { useUnpluggedRetry } from '@/state';
import { PHONE_SIGHT_COPY, ROOMS_COPY } from './copy';
import { RoomList } from './room-list';
import { TabMasthead } from './tab-masthead';

interface RoomsTabProps {
  /** A tile was tapped. */
  onOpen: (camera: Sight) => void;
  /** A tile was held. */
  onConfigure: (camera: Sight) => void;
  onCreate: () => void;
  /** On the screen, with no page above it. */
  active: boolean;
}

/** Every camera live, room by room. */
export default function RoomsTab({ onOpen, onConfigure, onCreate, active }: RoomsTabProps) {
  const t = useTexts();
  const { cameras, loaded } = useSights();
  const { offline, retrying, retry } = useUnpluggedRetry();
  useVitalsProbe(cameras, active && !offline);
  const some = loaded && cameras.length > 0;
  return (
    <Page>
      <TabMasthead
        title={t(PHONE_SIGHT_COPY.rooms)}
        meta={some ? twoDigits(cameras.length) : undefined}
        trailing={some && <CreateButton disabled={offline} onPress={onCreate} />}
      />
      {!loaded ? (
        <Spinner />
      ) : offline ? (
        <UnpluggedState onRetry={retry} retrying={retrying} />
      ) : some ? (
        <RoomList cameras={cameras} onOpen={onOpen} onConfigure={onConfigure} />
      ) : (
        <NoRooms onCreate={onCreate} />
      )}
    </Page>
  );
}

function CreateButton({ disabled, onPress }: { disabled: boolean; onPress: () => void }) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  return (
    <IconPress
      icon="plus"
      size={22}
      style={[styles.create, disabled && styles.dim]}
      hitSlop={8}
      disabled={disabled}
      label={t(SIGHT_COPY.add)}
      accessibilityState={{ disabled }}
      onPress={onPress}
    />
  );
}

function NoRooms({ onCreate }: { onCreate: () => void }) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.empty}>
      <IconTile icon="cctv" size={56} />
      <StyledText variant="title" tKey={WALL_COPY.empty} />
      <StyledText muted tKey={ROOMS_COPY.emptyHint} />
      <Button title={t(SIGHT_COPY.add)} icon="plus" onPress={onCreate} style={styles.emptyButton} />
    </View>
  );
}

function makeStyles({ colors, controlHeight, line, space }: Palette) {
  return StyleSheet.create({
    create: {
      width: controlHeight,
      height: controlHeight,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: line.hair,
      borderColor: colors.rule2,
    },
    dim: { opacity: 0.4 },
    empty: { flex: 1, justifyContent: 'center', gap: space.sm, padding: space.xl },
    emptyButton: { alignSelf: 'flex-start', marginTop: space.md },
  });
}
