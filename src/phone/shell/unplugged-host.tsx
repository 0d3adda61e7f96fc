import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePlaceDelivery } from '@/features/reels/places';
import { useTexts } from '@/foundation';
import { ApproveModalHost, Button, type Palette, Spinner, StyledText, usePaletteStyles } from '@/kit';
import { PlainUnplugged, type UnpluggedWays } from '@/shell/plain-unplugged';
import { STASH_COPY } from '../downloads/copy';
import { useStashOwner } from '../downloads/owner';
import { shelfStashes } from '../downloads/plans';
import { StashHome } from '../downloads/stash-home';
import StashShelf from '../downloads/stash-shelf';
import { stashWays } from '../downloads/stash-ways';
import { useStashesReady, useStashFact } from '../downloads/stashes';
import { usePhoneHost } from './phone-host';
import { PlayerSlot } from './player-slot';
import { warmPlayer } from './warm-player';

function makeStyles({ colors, space }: Palette) {
  return StyleSheet.create({
    fill: { flex: 1 },
    banner: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      marginBottom: space.md,
      paddingVertical: space.sm,
      paddingHorizontal: space.md,
      backgroundColor: colors.surface,
    },
    text: { flex: 1 },
  });
}

/** A signed-in device without a line opens on what it keeps. */
export default function UnpluggedHost(ways: UnpluggedWays) {
  // The line may come back while the phone lies in a pocket.
  usePlaceDelivery();
  return (
    <StashHome>
      <Kept {...ways} />
    </StashHome>
  );
}

function Kept(ways: UnpluggedWays) {
  const ready = useStashesReady();
  const owner = useStashOwner();
  const kept = useStashFact((items) => shelfStashes(items, true, owner).rows[0] ?? null);
  if (!ready) return <Spinner />;
  return kept ? <Shelf {...ways} /> : <PlainUnplugged {...ways} />;
}

function Shelf({ retry, retrying, signOut }: UnpluggedWays) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { host, layers } = usePhoneHost(signOut);
  const over = layers.at(-1);
  useEffect(warmPlayer, []);
  return (
    <View style={styles.fill}>
      <StashShelf
        onlyPlayable
        onPlay={stashWays(host).onPlay}
        banner={
          <View style={styles.banner}>
            <StyledText variant="caption" style={styles.text}>
              {t(STASH_COPY.offline)}
            </StyledText>
            <Button
              size="sm"
              variant="secondary"
              title={t(STASH_COPY.retry)}
              icon="refresh"
              disabled={retrying}
              onPress={retry}
            />
          </View>
        }
      />
      {over?.name === 'projector' ? <PlayerSlot showing={over.showing} host={host} /> : null}
      <ApproveModalHost />
    </View>
  );
}
