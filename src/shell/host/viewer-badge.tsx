import { StyleSheet, View } from 'react-native';
import { brandLogo } from '@/assets';
import { RailViewerBadge } from '@/features/viewers/screens/rail-viewer-badge';
import { anchorPhotoUrl, LogoPhoto } from '@/kit';
import { FOLD_RAIL, type FoldHeaderArgs } from '@/lounge';
import { usePassLogo } from '@/state';

/** The head of the rail: the brand's mark, and under it who is watching. */
export function LoungeViewerBadgeSlot(args: FoldHeaderArgs & { onPress: () => void }) {
  const { open } = args;
  const logo = anchorPhotoUrl(usePassLogo(open ? 'large' : 'small'));
  return (
    <>
      <View style={styles.mark}>
        <LogoPhoto source={logo ? { uri: logo } : brandLogo} style={open ? FOLD_RAIL.markOpen : FOLD_RAIL.markShut} />
      </View>
      <RailViewerBadge {...args} />
    </>
  );
}

const styles = StyleSheet.create({ mark: { alignItems: 'center', marginBottom: FOLD_RAIL.markGap } });
