import { useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useTexts } from '@/foundation';
import { useMeantPress } from '@/kit';
import { type DetailLanding, detailFace, LoungeActionButton, LoungeResumeButton, useDetailLanding } from '@/lounge';
import type { Showing } from '@/player/engine/showing.types';
import { TV_TEXT } from '../copy';
import { reelPlayLabel, timeLeftLabel } from '../play-labels';
import { reelPlayTarget, reelTimeLeft, reelWatched } from '../play-targets';
import type { ReelDetail } from '../records.types';
import { useMarkReel, useNewestTitle, useReelDetail } from '../state';
import { reelShowing } from '../title-routes';
import {
  DETAIL_BACK,
  DetailFrame,
  FromStartAction,
  landingProps,
  PinAction,
  TitleLayout,
  TrailerAction,
} from './detail-parts';
import { DETAIL_KEYS } from './tv-layout';

interface ReelDetailPageProps {
  id: string;
  onPlay: (showing: Showing) => void;
  onBack: () => void;
}

/** The page of one film. */
export default function ReelDetailPage({ id, onPlay, onBack }: ReelDetailPageProps) {
  const t = useTexts();
  const query = useReelDetail(id);
  const reel = query.data ?? null;
  const landing = useDetailLanding(detailFace(query.isPending, reel !== null), reel ? DETAIL_KEYS.play : DETAIL_BACK);
  const play = useMeantPress(onPlay);
  const newest = useNewestTitle(reel);
  const goOn = useMeantPress(() =>
    newest((reel) => onPlay(reelShowing(reel, reelPlayTarget(reel).seconds)), reel && reelShowing(reel, 0)),
  );
  const actions = useMemo(
    () => reel && <ReelActions reel={reel} landing={landing} onGoOn={goOn} onPlay={play} />,
    [reel, landing, goOn, play],
  );
  return (
    <View style={{ flex: 1 }}>
      <DetailFrame query={query} message={t(TV_TEXT.reelFault)} landing={landing} onBack={onBack}>
        {reel ? <TitleLayout detail={reel} actions={actions} /> : null}
      </DetailFrame>
    </View>
  );
}

function ReelActions({
  reel,
  landing,
  onGoOn,
  onPlay,
}: {
  reel: ReelDetail;
  landing: DetailLanding;
  /** Plays from where the viewer is. */
  onGoOn: () => void;
  onPlay: (showing: Showing) => void;
}) {
  const t = useTexts();
  const target = reelPlayTarget(reel);
  const resumes = target.kind === 'resume';
  return (
    <>
      <LoungeResumeButton
        {...landingProps(landing, DETAIL_KEYS.play)}
        title={reelPlayLabel(target, t)}
        titleHidden={resumes}
        progress={resumes ? reel.progress : null}
        timeLeft={resumes ? timeLeftLabel(reelTimeLeft(reel), t) : null}
        onPress={onGoOn}
      />
      {resumes ? <FromStartAction landing={landing} onPress={() => onPlay(reelShowing(reel, 0))} /> : null}
      <TrailerAction detail={reel} landing={landing} onPlay={onPlay} />
      <PinAction detail={reel} landing={landing} />
      <MarkAction reel={reel} landing={landing} />
    </>
  );
}

function MarkAction({ reel, landing }: { reel: ReelDetail; landing: DetailLanding }) {
  const t = useTexts();
  const { isPending, mark } = useMarkReel(reel);
  /** What the last press asked for, shown until the service has answered. */
  const [asked, setAsked] = useState<boolean | null>(null);
  useEffect(() => {
    if (!isPending) setAsked(null);
  }, [isPending]);
  const watched = (isPending ? asked : null) ?? reelWatched(reel);
  return (
    <LoungeActionButton
      {...landingProps(landing, DETAIL_KEYS.mark)}
      block
      disabled={isPending}
      icon={watched ? 'eye' : 'check'}
      title={t(watched ? TV_TEXT.watched : TV_TEXT.markWatched)}
      onPress={() => {
        setAsked(!watched);
        mark(!watched);
      }}
    />
  );
}
