import { memo, useMemo, useRef } from 'react';
import { i18n, languageNamer, useTexts } from '@/foundation';
import { usePalette } from '@/kit';
import { captionDelayText } from '../engine/tracks/captions';
import { pickRows, pickTitle } from '../engine/tracks/pick-rows';
import type { PickControls, PickKind } from '../engine/tracks/picks.types';
import type { Doze } from '../engine/visit';
import { CAPTION_COPY, DOZE_COPY } from './copy';
import { MediaPickDialog } from './media-pick-dialog';
import { dozeRows } from './sleep-timer';
import { Stepper } from './stepper';

/** What can be set while a showing plays. */
export type SettingKind = PickKind | 'doze';

interface PickDialogsProps {
  picks: PickControls;
  /** Null while closed. */
  open: SettingKind | null;
  onClose: () => void;
  doze: Doze;
  onDoze: (key: string) => void;
}

/** The player's dialog, for whatever is to be picked. */
export const PickDialogs = memo(function PickDialogs({ open, ...dialog }: PickDialogsProps) {
  // What was open last stays in the window while it fades out.
  const last = useRef<SettingKind | null>(null);
  if (open) last.current = open;
  return last.current && <PickDialog {...dialog} kind={last.current} visible={open !== null} />;
});

function PickDialog({
  picks,
  kind,
  visible,
  onClose,
  doze,
  onDoze,
}: Omit<PickDialogsProps, 'open'> & { kind: SettingKind; visible: boolean }) {
  const t = useTexts();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the lookup changes with the interface language
  const nameOf = useMemo(() => languageNamer(i18n.language), [t]);
  const starred = kind === 'voice' || kind === 'script';
  return (
    <MediaPickDialog
      look="media"
      visible={visible}
      title={kind === 'doze' ? t(DOZE_COPY.title) : pickTitle(kind, t)}
      rows={kind === 'doze' ? dozeRows(doze, picks.menu.live, t) : pickRows(kind, picks.menu, t, nameOf)}
      header={kind === 'script' && <CaptionSteppers picks={picks} />}
      onPick={(key) => {
        if (kind === 'doze') onDoze(key);
        else picks.pick(kind, key);
        onClose();
      }}
      onStar={starred ? (key) => picks.star(kind, key) : undefined}
      onClose={onClose}
    />
  );
}

function CaptionSteppers({ picks }: { picks: PickControls }) {
  const t = useTexts();
  const { isTV, spacing } = usePalette();
  const shared = { look: 'media', lowerLabel: t(CAPTION_COPY.lower), raiseLabel: t(CAPTION_COPY.raise) } as const;
  return (
    <>
      <Stepper
        {...shared}
        label={t(CAPTION_COPY.size)}
        value={String(picks.captionSize)}
        valueWidth={isTV ? spacing(12) : 40}
        onLower={() => picks.stepCaptionSize(-1)}
        onRaise={() => picks.stepCaptionSize(1)}
      />
      {picks.delayable && (
        <Stepper
          {...shared}
          label={t(CAPTION_COPY.delay)}
          value={t(CAPTION_COPY.seconds, { value: captionDelayText(picks.captionDelay) })}
          valueWidth={spacing(14)}
          onLower={() => picks.stepCaptionDelay(-1)}
          onRaise={() => picks.stepCaptionDelay(1)}
          resetLabel={t(CAPTION_COPY.reset)}
          onReset={picks.resetCaptionDelay}
          hint={t(CAPTION_COPY.delayHint)}
        />
      )}
    </>
  );
}
