import { memo, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { device } from '@/device';
import { type Palette, usePaletteStyles } from '@/kit';
import { type PeekSheets, peekRow, peekSheets, sheetSize, tileCrop } from './peek-layout';
import type { PeekFrame } from './peek-track';
import { pictureOf, useSheetMeasure } from './peeks';

const SIDE_SCALE = 0.72;
const GAP = 6;
const REACH = 2;

interface PeekStripProps {
  frames: readonly PeekFrame[];
  sec: number | null;
  /** The place on the bar, from 0 to 1. */
  fraction: number;
  barWidth: number;
  tile: { width: number; height: number };
  reach?: number;
}

function makeStyles({ colors, radius }: Palette) {
  return StyleSheet.create({
    row: {
      position: 'absolute',
      bottom: '100%',
      marginBottom: GAP,
      flexDirection: 'row',
      alignItems: 'flex-end',
      gap: GAP,
    },
    tile: { overflow: 'hidden', borderRadius: radius.frame, backgroundColor: colors.mediaGround },
    sheet: { position: 'absolute' },
  });
}

/** Thumbnails above the seek bar while the viewer searches. */
export function PeekStrip({ frames, sec, fraction, barWidth, tile, reach = REACH }: PeekStripProps) {
  const styles = usePaletteStyles(makeStyles);
  const sheets = useMemo(() => peekSheets(frames), [frames]);
  const row =
    sec === null ? null : peekRow({ frames, sec, fraction, barWidth, tile, reach, sideScale: SIDE_SCALE, gap: GAP });
  if (!row) return null;
  return (
    <View pointerEvents="none" style={[styles.row, { left: row.left }]}>
      {row.tiles.map(({ index, width, height }) => (
        <PeekTile key={index} frame={frames[index] as PeekFrame} sheets={sheets} width={width} height={height} />
      ))}
    </View>
  );
}

interface PeekTileProps {
  frame: PeekFrame;
  sheets: PeekSheets;
  width: number;
  height: number;
}

const PeekTile = memo(function PeekTile({ frame, sheets, width, height }: PeekTileProps) {
  const styles = usePaletteStyles(makeStyles);
  const { url, w } = frame;
  const measured = useSheetMeasure(w > 0 ? url : null);
  const size = w > 0 ? sheetSize(sheets, url, measured) : null;
  const Picture = device().pictures.View;
  return (
    <View style={[styles.tile, { width, height }]}>
      <Picture
        source={pictureOf(url)}
        resizeMode={size ? 'stretch' : 'cover'}
        style={size ? [styles.sheet, tileCrop(frame, size, { width, height })] : StyleSheet.absoluteFill}
      />
    </View>
  );
});
