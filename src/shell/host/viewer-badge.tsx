import { StyleSheet, View } from 'react-native';
import { brandLogo } from '@/assets';
import { anchorPhotoUrl, LogoPhoto } from '@/kit';
import { FOLD_RAIL, type FoldHeaderArgs } from '@/lounge';
import { usePassLogo } from '@/state';

/** The brand's mark at the head of the rail. */
export function LoungeViewerBadgeSlot({ open }: FoldHeaderArgs) {
  const logo = anchorPhotoUrl(usePassLogo(open ? 'large' : 'small'));
  return (
    <View style={styles.mark}>
      <LogoPhoto source={logo ? { uri: logo } : brandLogo} style={open ? FOLD_RAIL.markOpen : FOLD_RAIL.markShut} />
    </View>
  );
}

const styles = StyleSheet.create({ mark: { alignItems: 'center', marginBottom: FOLD_RAIL.markGap } });
