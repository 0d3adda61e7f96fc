import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  emblemMark,
  Focusable,
  type FocusableProps,
  type FocusNode,
  Icon,
  type Palette,
  StyledText,
  useLit,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { disc, EMBLEM_SIZES, ViewerEmblem, type ViewerEmblemProps } from './emblem';

const CHECK_BADGE = 28;
/** Between a phone's picker tile and the box that marks it. */
const BOX_ROOM = 8;

type Press = Pick<FocusableProps, 'onPress' | 'onLongPress' | 'onFocus' | 'hasTVPreferredFocus' | 'accessibilityLabel'>;
type Wearer = Pick<ViewerEmblemProps, 'url' | 'name' | 'viewerNumber' | 'fallback'>;

interface EmblemTileProps extends Press, Wearer {
  variant: 'chooser' | 'menu' | 'picker';
  size?: number;
  /** The box around a picker's tile, on a phone. */
  box?: number;
  label?: string;
  /** A press changes the viewer. */
  editing?: boolean;
  /** The viewer who is watching. */
  current?: boolean;
  /** The emblem that is worn. */
  picked?: boolean;
  focusRef?: Ref<FocusNode>;
}

/** A viewer, or a picture for one, to be pressed. */
export function EmblemTile(props: EmblemTileProps) {
  const { variant, size, box, label, editing, current, picked, focusRef, url, name, viewerNumber, fallback, ...press } =
    props;
  const { isTV } = usePalette();
  const wearer = { url, name, viewerNumber, fallback };
  const common = {
    accessibilityLabel: label,
    ...press,
    ref: focusRef,
    accessibilityRole: 'button',
    accessibilityState: { selected: Boolean(picked || current) },
  } as const;
  const mode = editing ? 'editing' : 'plain';
  if (variant === 'picker') {
    const Tile = isTV ? LoungePickerTile : PhonePickerTile;
    return <Tile press={common} wearer={wearer} size={size} box={box} picked={picked === true} />;
  }
  if (variant === 'menu') {
    return <MenuTile press={common} wearer={wearer} size={size} label={label} mode={mode} current={current === true} />;
  }
  const Tile = isTV ? LoungeChooserTile : PhoneChooserTile;
  return <Tile press={common} wearer={wearer} size={size} label={label} mode={mode} />;
}

interface TileParts {
  press: FocusableProps;
  wearer: Wearer;
  size?: number;
}

type NamedParts = TileParts & { label?: string } & Pick<ViewerEmblemProps, 'mode'>;

function LoungeChooserTile({ press, wearer, size = EMBLEM_SIZES.loungeChooser, label, mode }: NamedParts) {
  const { spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { lit, follow } = useLit(press.onFocus);
  const width = size + spacing(2);
  return (
    <Focusable {...press} ring={false} {...follow} style={styles.loungeTile}>
      <View style={[styles.centred, styles.ring, disc(width), lit && styles.lit]}>
        <ViewerEmblem {...wearer} size={size} mode={mode} />
      </View>
      <TileName label={label} width={width} lit={lit} />
    </Focusable>
  );
}

function TileName({ label, width, lit }: { label?: string; width: number; lit: boolean }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const color = lit ? colors.focus : colors.textPrimary;
  return label ? (
    <StyledText
      variant="heading"
      numberOfLines={1}
      ellipsizeMode="middle"
      color={color}
      style={[styles.name, { maxWidth: width }]}
    >
      {label}
    </StyledText>
  ) : null;
}

function PhoneChooserTile({ press, wearer, size = EMBLEM_SIZES.chooser, label, mode }: NamedParts) {
  const { spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable {...press} style={[styles.column, { width: size + spacing(4) }]}>
      <ViewerEmblem {...wearer} size={size} mode={mode} />
      {label && (
        <StyledText numberOfLines={1} style={styles.phoneName}>
          {label}
        </StyledText>
      )}
    </Focusable>
  );
}

function MenuTile({
  press,
  wearer,
  size = EMBLEM_SIZES.menu,
  label,
  mode,
  current,
}: NamedParts & { current: boolean }) {
  const { colors, line, space } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const width = size + BOX_ROOM;
  const ring = { borderColor: emblemMark(current, colors), padding: space.hair };
  return (
    <Focusable {...press} style={[styles.column, { width }]}>
      <View style={[styles.ring, ring, { borderRadius: size / 2 + line.ring + space.hair }]}>
        <ViewerEmblem {...wearer} fallback={wearer.fallback ?? 'glyph'} size={size} mode={mode} />
      </View>
      {label && (
        <StyledText variant="caption" numberOfLines={1} style={{ maxWidth: width }}>
          {label}
        </StyledText>
      )}
    </Focusable>
  );
}

type PickerParts = TileParts & { box?: number; picked: boolean };

function LoungePickerTile({ press, wearer, size = EMBLEM_SIZES.loungePicker, picked }: PickerParts) {
  const { focus, line } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const corner = { right: -line.ring, bottom: -line.ring };
  return (
    <Focusable
      {...press}
      ring={false}
      style={[styles.pickerTile, { borderRadius: size / 2 + focus.width }]}
      focusedStyle={styles.lit}
    >
      <ViewerEmblem {...wearer} size={size} />
      {picked && <PickedBadge size={CHECK_BADGE} glyph={18} corner={corner} />}
    </Focusable>
  );
}

function PhonePickerTile({ press, wearer, size, box, picked }: PickerParts) {
  const { colors, focus } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const width = size ?? (box ?? EMBLEM_SIZES.pickerMin) - BOX_ROOM;
  const badge = Math.max(18, Math.round(width * 0.3));
  const ring = { borderWidth: focus.width, borderColor: emblemMark(picked, colors) };
  return (
    <Focusable {...press} style={[styles.centred, disc(box ?? width + BOX_ROOM), ring]}>
      <ViewerEmblem {...wearer} size={width} />
      {picked && <PickedBadge size={badge} glyph={badge * 0.7} corner={{ right: 0, bottom: 0 }} />}
    </Focusable>
  );
}

function PickedBadge({
  size,
  glyph,
  corner,
}: {
  size: number;
  glyph: number;
  corner: { right: number; bottom: number };
}) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={[styles.centred, styles.picked, disc(size), corner]}>
      <Icon name="check" size={glyph} color={colors.onAccent} strokeWidth={3} />
    </View>
  );
}

interface EmblemAddTileProps extends Press {
  variant: 'chooser' | 'menu';
  size?: number;
  label?: string;
}

/** Stands behind the viewers where there is room for another one. */
export function EmblemAddTile({ variant, size, label, accessibilityLabel = label, ...press }: EmblemAddTileProps) {
  const { colors, isTV, spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { lit, follow } = useLit(press.onFocus);
  const common = { ...press, accessibilityLabel, accessibilityRole: 'button' } as const;
  if (variant === 'menu') {
    const width = size ?? EMBLEM_SIZES.menu;
    return (
      <Focusable {...common} style={[styles.column, { width: width + BOX_ROOM }]}>
        <View style={[styles.centred, styles.ground, disc(width)]}>
          <Icon name="plus" size={width * 0.46} color={colors.textSecondary} />
        </View>
      </Focusable>
    );
  }
  if (!isTV) {
    const width = size ?? EMBLEM_SIZES.chooser;
    return (
      <Focusable {...common} style={[styles.column, { width: width + spacing(4) }]}>
        <View style={[styles.centred, styles.primary, disc(width)]}>
          <Icon name="plus" size={width * 0.345} color={colors.onPrimary} />
        </View>
        {label && <StyledText style={styles.phoneName}>{label}</StyledText>}
      </Focusable>
    );
  }
  const width = size ?? EMBLEM_SIZES.loungeChooser;
  return (
    <Focusable {...common} ring={false} {...follow} style={styles.loungeTile}>
      {/* Its name stands in line with those of the viewers. */}
      <View style={[styles.centred, styles.ring, styles.ground, styles.addDisc, disc(width), lit && styles.lit]}>
        <Icon name="plus" size={width / 3} color={colors.textPrimary} />
      </View>
      <TileName label={label} width={width + spacing(2)} lit={lit} />
    </Focusable>
  );
}

interface EmblemHeroProps extends Press, Pick<Wearer, 'url' | 'name' | 'viewerNumber'> {
  size?: number;
  /** Shown on a television only. */
  label?: string;
}

/** The emblem of the viewer who is being changed; a press picks another one. */
export function EmblemHero({
  url,
  name,
  viewerNumber,
  size = EMBLEM_SIZES.hero,
  label,
  accessibilityLabel = label,
  ...press
}: EmblemHeroProps) {
  const { focus, isTV } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { lit, follow } = useLit(press.onFocus);
  const wearer = { url, name, viewerNumber, size };
  const common = { ...press, accessibilityLabel, accessibilityRole: 'button' } as const;
  if (!isTV) {
    return (
      <Focusable {...common} style={disc(size)}>
        <ViewerEmblem {...wearer} fallback="gradient" mode="hero" />
      </Focusable>
    );
  }
  return (
    <Focusable {...common} ring={false} {...follow} style={styles.hero}>
      <View style={[styles.heroRing, { borderRadius: size / 2 + focus.width }, lit && styles.lit]}>
        <ViewerEmblem {...wearer} />
      </View>
      {label && <StyledText variant="overline">{label}</StyledText>}
    </Focusable>
  );
}

function makeStyles({ colors, focus, line, spacing }: Palette) {
  return StyleSheet.create({
    centred: { alignItems: 'center', justifyContent: 'center' },
    column: { alignItems: 'center', gap: spacing(2) },
    loungeTile: { alignItems: 'center', gap: spacing(3), marginHorizontal: spacing(5) },
    ring: { borderWidth: line.ring, borderColor: colors.clear },
    lit: { borderColor: colors.focus },
    ground: { backgroundColor: colors.surfaceVariant },
    primary: { backgroundColor: colors.primary },
    addDisc: { margin: spacing(1) },
    pickerTile: { margin: spacing(2), borderWidth: focus.width, borderColor: colors.clear },
    picked: { position: 'absolute', backgroundColor: colors.accent },
    hero: { alignSelf: 'stretch', alignItems: 'center', gap: spacing(2) },
    heroRing: { borderWidth: focus.width, borderColor: colors.clear },
    name: { textAlign: 'center' },
    phoneName: { fontWeight: '600', textAlign: 'center' },
  });
}
