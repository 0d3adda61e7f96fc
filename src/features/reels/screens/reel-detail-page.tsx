import { useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { i18n, useTexts } from '@/foundation';
import { useFocusSettled } from '@/kit';
import { detailFace, LoungeActionButton, LoungeDetailLayout, LoungeResumeButton, useDetailLanding } from '@/lounge';
import type { Showing } from '@/player/engine/showing.types';
import { languageNamer, reelPlayLabel, timeLeftLabel } from '../play-labels';
import type { ReelDetail } from '../records.types';
import { useMarkReel, useReelDetail, useReelsPin } from '../state';
import { backdropOf, DETAIL_KEYS, detailMeta, infoRows } from '../tv-layout';
import { TV_TEXT } from '../tv-text';
import { reelPlayTarget, reelTimeLeft, reelWatched } from '../watch-rules';
import { DETAIL_BACK, DetailHold, DetailMissing, DetailRating } from './detail-parts';

function reelShowing(reel: ReelDetail, startSeconds: number | null): Showing {
  return {
    kind: 'reel',
    reelId: reel.id,
    title: reel.title,
    backdropUrl: backdropOf(reel.facts),
    ...(startSeconds === null ? {} : { startAt: startSeconds }),
  };
}

export interface ReelDetailPageProps {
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
  const settled = useFocusSettled(reel !== null);
  const pin = useReelsPin(reel);
  const marking = useMarkReel(reel);
  const [asked, setAsked] = useState<boolean | null>(null);
  useEffect(() => {
    if (!marking.isPending) setAsked(null);
  }, [marking.isPending]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new lookup tells of a new language
  const namer = useMemo(() => languageNamer(i18n.language), [t]);

  if (!reel) {
    return (
      <View style={{ flex: 1 }}>
        <DetailHold landing={landing} />
        <DetailMissing
          loading={query.isPending}
          message={t(TV_TEXT.reelFault)}
          error={query.error}
          landing={landing}
          onBack={onBack}
        />
      </View>
    );
  }

  const target = reelPlayTarget(reel);
  const resumes = target.kind === 'resume';
  const watched = (marking.isPending ? asked : null) ?? reelWatched(reel);
  const action = (key: string) => {
    const { nodeRef, preferred, onFocus } = landing.action(key);
    return { ref: nodeRef, hasTVPreferredFocus: preferred, onFocus };
  };
  const trailer = reel.previewId;
  return (
    <View style={{ flex: 1 }}>
      <DetailHold landing={landing} />
      <LoungeDetailLayout
        backdropUrl={backdropOf(reel.facts)}
        title={reel.title}
        meta={detailMeta(reel, t)}
        description={reel.facts.plot}
        readMoreLabel={t(TV_TEXT.readMore)}
        readLessLabel={t(TV_TEXT.readLess)}
        infoRows={infoRows(reel, t, namer)}
        secondaryFocusable={settled}
        rating={<DetailRating detail={reel} focusable={settled} />}
        actions={
          <>
            <LoungeResumeButton
              {...action(DETAIL_KEYS.play)}
              title={reelPlayLabel(target, t)}
              titleHidden={resumes}
              progress={resumes ? reel.progress : null}
              timeLeft={resumes ? timeLeftLabel(reelTimeLeft(reel), t) : null}
              onPress={() => onPlay(reelShowing(reel, target.seconds))}
            />
            {resumes ? (
              <LoungeActionButton
                {...action(DETAIL_KEYS.fromStart)}
                block
                icon="refresh"
                title={t(TV_TEXT.fromStart)}
                onPress={() => onPlay(reelShowing(reel, 0))}
              />
            ) : null}
            {trailer !== null ? (
              <LoungeActionButton
                {...action(DETAIL_KEYS.trailer)}
                block
                icon="film"
                title={t(TV_TEXT.trailer)}
                onPress={() =>
                  onPlay({
                    kind: 'trailer',
                    trailerId: trailer,
                    title: reel.title,
                    backdropUrl: backdropOf(reel.facts),
                  })
                }
              />
            ) : null}
            <LoungeActionButton
              {...action(DETAIL_KEYS.pin)}
              block
              icon={pin.pinned ? 'star' : 'star-outline'}
              title={t(pin.pinned ? TV_TEXT.unpin : TV_TEXT.pin)}
              onPress={pin.flip}
            />
            {marking.canMark ? (
              <LoungeActionButton
                {...action(DETAIL_KEYS.mark)}
                block
                disabled={marking.isPending}
                icon={watched ? 'eye' : 'check'}
                title={t(watched ? TV_TEXT.watched : TV_TEXT.markWatched)}
                onPress={() => {
                  setAsked(!watched);
                  marking.mark(!watched);
                }}
              />
            ) : null}
          </>
        }
      />
    </View>
  );
}
