import { Modal, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Button, Icon, type Palette, ReadOut, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { usePanelPresses } from '@/lounge';
import { GLIMPSE_COPY, GLIMPSE_INTRO_POINTS } from '../copy';
import { GlimpseIntroArt } from '../intro-art';

const INTRO_CARD_SHARE = 0.72;
const INTRO_CARD_MAX = 1180;
const INTRO_ICON_BOX = 48;
const POINT_ICON = 26;

export const introCardWidth = (windowWidth: number): number =>
  Math.round(Math.min(windowWidth * INTRO_CARD_SHARE, INTRO_CARD_MAX));

interface GlimpseIntroPanelProps {
  visible: boolean;
  onTry: () => void;
  onLater: () => void;
}

/** Presents the trailers once, over whatever is shown. */
export default function GlimpseIntroPanel({ visible, onTry, onLater }: GlimpseIntroPanelProps) {
  const t = useTexts();
  const { colors, space } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { width: windowWidth } = useWindowDimensions();
  const { real } = usePanelPresses(visible, onLater);
  const width = introCardWidth(windowWidth);
  const artBox = Math.round((width * 2) / 5);
  return (
    <Modal visible={visible} transparent onRequestClose={onLater}>
      <View style={styles.scrim}>
        <View style={[styles.card, { width }]}>
          <View style={[styles.art, { width: artBox }]}>
            <GlimpseIntroArt width={artBox - 2 * space.lg} />
          </View>
          <View style={styles.words}>
            <View style={styles.badge}>
              <View style={styles.badgeGround} />
              <StyledText
                variant="caption"
                color={colors.accentInk}
                style={styles.badgeText}
                tKey={GLIMPSE_COPY.introBadge}
              />
            </View>
            <ReadOut style={styles.lead}>
              <StyledText variant="title" style={styles.title} tKey={GLIMPSE_COPY.title} />
              <StyledText muted tKey={GLIMPSE_COPY.introTagline} />
            </ReadOut>
            {GLIMPSE_INTRO_POINTS.map(({ icon, text }) => (
              <View key={text} style={styles.point}>
                <View style={styles.pointIcon}>
                  <Icon name={icon} size={POINT_ICON} color={colors.accentInk} />
                </View>
                <StyledText style={styles.pointText} tKey={text} />
              </View>
            ))}
            <View style={styles.buttons}>
              <Button title={t(GLIMPSE_COPY.introTry)} shape="soft" hasTVPreferredFocus onPress={real(onTry)} />
              <Button title={t(GLIMPSE_COPY.introLater)} shape="soft" variant="secondary" onPress={real(onLater)} />
            </View>
          </View>
        </View>
      </View>
    </Modal>
  );
}

function makeStyles({ colors, radius, space, spacing }: Palette) {
  return StyleSheet.create({
    scrim: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.scrim,
    },
    card: { flexDirection: 'row', overflow: 'hidden', borderRadius: radius.tray, backgroundColor: colors.surface },
    art: { alignItems: 'center', justifyContent: 'center', backgroundColor: colors.surfaceVariant },
    words: { flex: 1, alignItems: 'flex-start', gap: space.md, padding: space.xl },
    badge: {
      paddingHorizontal: spacing(3),
      paddingVertical: spacing(1),
      borderRadius: radius.round,
      overflow: 'hidden',
    },
    badgeGround: { ...StyleSheet.absoluteFill, backgroundColor: colors.primary, opacity: 0.18 },
    badgeText: { fontWeight: '700', letterSpacing: 1.5, textTransform: 'uppercase' },
    lead: { gap: space.md },
    title: { fontWeight: '800' },
    point: { flexDirection: 'row', alignItems: 'center', gap: space.md },
    pointIcon: {
      width: INTRO_ICON_BOX,
      height: INTRO_ICON_BOX,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.soft,
      backgroundColor: colors.accentWash,
    },
    pointText: { flexShrink: 1 },
    buttons: { flexDirection: 'row', gap: space.md, marginTop: space.sm },
  });
}
