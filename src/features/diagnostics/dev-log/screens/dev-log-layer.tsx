import {
  Fragment,
  memo,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { Modal, ScrollView, StyleSheet, View } from 'react-native';
import {
  admitCrumbs,
  admitDevLogs,
  clearCrumbs,
  clearDebugTraces,
  clippedLine,
  closeDevLogLayer,
  getCrumbs,
  getPreviousCrumbs,
  logDump,
  logKinds,
  readDebugTraces,
  readPreviousDebugTraces,
  useTexts,
  writeLoose,
} from '@/foundation';
import {
  Button,
  type ButtonProps,
  Focusable,
  holdModal,
  type Palette,
  StyledText,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { useLoungeLayer } from '@/lounge';
import { DEV_LOG_COPY } from '../copy';
import { kindInForce, type LogLine, type LogTab, logFeed, logPieces } from '../feed';

const FLASH_MS = 1500;
const PAGE_SHARE = 0.8;
const PAGE_UNMEASURED = 300;
const SCROLL_SAMPLE_MS = 100;
const TABS: readonly LogTab[] = ['console', 'trail'];

function useSources() {
  return {
    traces: useSyncExternalStore(admitDevLogs, readDebugTraces),
    oldTraces: useSyncExternalStore(admitDevLogs, readPreviousDebugTraces),
    crumbs: useSyncExternalStore(admitCrumbs, getCrumbs),
    oldCrumbs: useSyncExternalStore(admitCrumbs, getPreviousCrumbs),
  };
}

/** True for a moment after each call. */
function useFlash(): [boolean, () => void] {
  const [lit, setLit] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const flash = () => {
    clearTimeout(timer.current);
    setLit(true);
    timer.current = setTimeout(setLit, FLASH_MS, false);
  };
  return [lit, flash];
}

/** What the application noted in this run and the one before, over everything else. */
export default function DevLogLayer() {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const sources = useSources();
  const [tab, setTab] = useState<LogTab>('console');
  const [wanted, setKind] = useState<string | null>(null);
  const [copied, flash] = useFlash();
  const list = useRef<ScrollView>(null);
  const place = useRef({ top: 0, height: 0 });
  const kind = kindInForce(wanted, sources.traces);
  const { before, now, tally } = logFeed(tab, kind, sources);

  useLoungeLayer(true, closeDevLogLayer);
  useEffect(() => holdModal(), []);
  useEffect(() => closeDevLogLayer, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another list begins at its newest line
  useLayoutEffect(() => list.current?.scrollToEnd({ animated: false }), [tab, kind]);

  const turn = (direction: 1 | -1) => {
    const { top, height } = place.current;
    const step = (height || PAGE_UNMEASURED) * PAGE_SHARE;
    list.current?.scrollTo({ y: Math.max(0, top + direction * step), animated: true });
  };
  const copy = () => {
    const texts = (lines: readonly LogLine[]) => lines.map(({ text }) => text);
    const dump = logDump([
      { title: t(DEV_LOG_COPY.previous), lines: texts(before) },
      { title: t(DEV_LOG_COPY.current), lines: texts(now) },
    ]);
    for (const piece of logPieces(dump)) writeLoose(piece);
    flash();
  };
  const button = (title: string, onPress: () => void, more: Partial<ButtonProps> = {}) => (
    <Button title={title} size="sm" variant="secondary" onPress={onPress} {...more} />
  );
  const chip = (title: string, active: boolean, onPress: () => void) =>
    button(title, onPress, { variant: active ? 'primary' : 'secondary' });

  return (
    <Modal transparent onRequestClose={closeDevLogLayer}>
      <View style={styles.veil}>
        <View style={styles.sheet}>
          <View style={styles.row}>
            <StyledText variant="heading" numberOfLines={1} style={styles.title}>
              {`${t(DEV_LOG_COPY.title)} (${tally})`}
            </StyledText>
            {TABS.map((name) => (
              <Fragment key={name}>{chip(t(DEV_LOG_COPY[name]), name === tab, () => setTab(name))}</Fragment>
            ))}
          </View>
          <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.tools}>
            <View style={styles.row}>
              {tab === 'console' && (
                <>
                  {chip(`${t(DEV_LOG_COPY.all)} ${sources.traces.length}`, kind === null, () => setKind(null))}
                  {logKinds(sources.traces).map((name) => (
                    <Fragment key={name}>{chip(name, name === kind, () => setKind(name))}</Fragment>
                  ))}
                </>
              )}
              {button(t(DEV_LOG_COPY.pageUp), () => turn(-1))}
              {button(t(DEV_LOG_COPY.pageDown), () => turn(1))}
              {button(t(copied ? DEV_LOG_COPY.sentToLog : DEV_LOG_COPY.copy), copy)}
              {button(t(DEV_LOG_COPY.clear), tab === 'console' ? clearDebugTraces : clearCrumbs, { icon: 'trash' })}
              {button(t(DEV_LOG_COPY.minimize), closeDevLogLayer, { icon: 'chevron-down', hasTVPreferredFocus: true })}
            </View>
          </ScrollView>
          <ScrollView
            ref={list}
            scrollEventThrottle={SCROLL_SAMPLE_MS}
            onLayout={({ nativeEvent }) => {
              place.current.height = nativeEvent.layout.height;
            }}
            onScroll={({ nativeEvent }) => {
              place.current.top = nativeEvent.contentOffset.y;
            }}
            style={styles.list}
          >
            {before.length > 0 && (
              <>
                <Heading>{t(DEV_LOG_COPY.previous)}</Heading>
                {before.map((line) => (
                  <Line key={line.key} text={line.text} level={line.level} />
                ))}
                <Heading>{t(DEV_LOG_COPY.current)}</Heading>
              </>
            )}
            {now.map((line) => (
              <Line key={line.key} text={line.text} level={line.level} />
            ))}
            {now.length === 0 && <StyledText muted tKey={DEV_LOG_COPY.empty} />}
          </ScrollView>
        </View>
      </View>
    </Modal>
  );
}

function Heading({ children }: { children: ReactNode }) {
  return <StyledText variant="overline">{children}</StyledText>;
}

const Line = memo(function Line({ text, level }: Omit<LogLine, 'key'>) {
  const { colors } = usePalette();
  const levelInk = level === 'error' ? colors.error : level === 'warn' ? colors.accent : colors.textSecondary;
  return (
    <Focusable ring="border">
      <StyledText variant="mono" color={level === undefined ? undefined : levelInk}>
        {clippedLine(text)}
      </StyledText>
    </Focusable>
  );
});

function makeStyles({ colors, radius, space }: Palette) {
  return StyleSheet.create({
    veil: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.scrim,
    },
    sheet: {
      width: '94%',
      maxWidth: 900,
      height: '82%',
      gap: space.md,
      padding: space.lg,
      borderRadius: radius.soft,
      backgroundColor: colors.surface,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: space.sm, padding: space.xs + 2 },
    title: { flex: 1 },
    tools: { flexGrow: 0 },
    list: { flex: 1 },
  });
}
