import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, type Palette, Photo, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { COPY } from './copy';

const STILL = { width: 104, height: 58 };
const TITLE_ROOM = 132;

export interface RerunRowProps {
  title: string;
  about?: string | null;
  still: string | null;
  range?: string;
  onPress: () => void;
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(3),
      paddingHorizontal: spacing(4),
      paddingVertical: spacing(2.5),
    },
    texts: { flex: 1 },
    // Times with "AM" and "PM" go below a title that they would leave no room.
    head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: spacing(2) },
    title: { flex: 1, flexBasis: TITLE_ROOM, fontWeight: '700' },
  });
}

/** A past programme. */
export function RerunRow({ title, about, still, range, onPress }: RerunRowProps) {
  const t = useTexts();
  const { radius } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      style={styles.row}
      accessibilityRole="button"
      accessibilityLabel={`${t(COPY.play)}: ${title}`}
      onPress={onPress}
    >
      <Photo url={still} {...STILL} radius={radius.snug} title={title} />
      <View style={styles.texts}>
        <View style={styles.head}>
          <StyledText numberOfLines={1} style={styles.title}>
            {title}
          </StyledText>
          {range ? (
            <StyledText variant="caption" muted numberOfLines={1}>
              {range}
            </StyledText>
          ) : null}
        </View>
        {about ? (
          <StyledText variant="caption" muted numberOfLines={2}>
            {about}
          </StyledText>
        ) : null}
      </View>
    </Focusable>
  );
}
