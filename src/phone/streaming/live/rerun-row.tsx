import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, type Palette, Photo, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { COPY } from './copy';
import { rowLook } from './row-look';

const STILL = { width: 104, height: 58 };
const TITLE_ROOM = 132;

interface RerunRowProps {
  title: string;
  about?: string | null;
  still: string | null;
  range?: string;
  onPress: () => void;
}

function makeStyles(palette: Palette) {
  const look = rowLook(palette);
  return StyleSheet.create({
    ...look,
    // Times with "AM" and "PM" go below a title that they would leave no room.
    head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: palette.spacing(2) },
    title: { ...look.title, flex: 1, flexBasis: TITLE_ROOM },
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
