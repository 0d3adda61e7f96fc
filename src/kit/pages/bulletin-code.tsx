import { StyleSheet, View } from 'react-native';
import { device } from '@/device';
import { type Palette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';

/** A code that a phone's camera reads, and what it leads to. */
export function BulletinCode({ value, size, caption }: { value: string; size: number; caption: string }) {
  const styles = usePaletteStyles(makeStyles);
  const { QrCode } = device();
  return (
    <View style={styles.block}>
      <View style={styles.code}>
        <QrCode value={value} size={size} color="black" backgroundColor="white" />
      </View>
      <StyledText variant="caption" muted style={styles.caption}>
        {caption}
      </StyledText>
    </View>
  );
}

function makeStyles({ radius, spacing }: Palette) {
  return StyleSheet.create({
    block: { alignItems: 'center', gap: spacing(3) },
    code: { padding: spacing(3), borderRadius: radius.soft, backgroundColor: 'white' },
    caption: { textAlign: 'center' },
  });
}
