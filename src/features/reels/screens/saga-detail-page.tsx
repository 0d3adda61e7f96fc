import { useMemo } from 'react';
import { View } from 'react-native';
import { i18n, useTexts } from '@/foundation';
import { useFocusSettled } from '@/kit';
import {
  detailFace,
  LoungeActionButton,
  LoungeDetailLayout,
  LoungeResumeButton,
  LoungeWatchedLine,
  useDetailLanding,
} from '@/lounge';
import type { Showing } from '@/player/engine/showing.types';
import { chapterPlayLabel, languageNamer, timeLeftLabel } from '../play-labels';
import { useReelsPin, useSagaDetail } from '../state';
import { chapterShowing } from '../title-routes';
import { backdropOf, DETAIL_KEYS, detailMeta, infoRows, sagaDetailLead, sagaDetailTally } from '../tv-layout';
import { TV_TEXT } from '../tv-text';
import { chapterResumeShare, chapterTimeLeft, findChapter, sagaPlayTarget } from '../watch-rules';
import { DETAIL_BACK, DetailHold, DetailMissing, DetailRating } from './detail-parts';

export interface SagaDetailPageProps {
  id: string;
  onPlay: (showing: Showing) => void;
  onMoreChapters: (sagaId: string) => void;
  onBack: () => void;
}

/** The page of one series. */
export default function SagaDetailPage({ id, onPlay, onMoreChapters, onBack }: SagaDetailPageProps) {
  const t = useTexts();
  const query = useSagaDetail(id);
  const saga = query.data ?? null;
  const target = useMemo(() => saga && sagaPlayTarget(saga), [saga]);
  const lead = saga ? sagaDetailLead(target !== null, saga.arcs.length) : DETAIL_BACK;
  // A card from a list knows no chapters yet: focus waits for the play button that they bring.
  const waits = query.isPlaceholderData && !target;
  const landing = useDetailLanding(waits ? 'hold' : detailFace(query.isPending, saga !== null), lead);
  const settled = useFocusSettled(saga !== null);
  const pin = useReelsPin(saga);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new lookup tells of a new language
  const namer = useMemo(() => languageNamer(i18n.language), [t]);

  if (!saga) {
    return (
      <View style={{ flex: 1 }}>
        <DetailHold landing={landing} />
        <DetailMissing
          loading={query.isPending}
          message={t(TV_TEXT.sagaFault)}
          error={query.error}
          landing={landing}
          onBack={onBack}
        />
      </View>
    );
  }

  const resumes = target?.kind === 'resume';
  const badged = target && target.kind !== 'play-chapter' && findChapter(saga, target.arc, target.chapter);
  const action = (key: string) => {
    const { nodeRef, preferred, onFocus } = landing.action(key);
    return { ref: nodeRef, hasTVPreferredFocus: preferred, onFocus };
  };
  const trailer = saga.previewId;
  return (
    <View style={{ flex: 1 }}>
      <DetailHold landing={landing} />
      <LoungeDetailLayout
        backdropUrl={backdropOf(saga.facts)}
        title={saga.title}
        meta={detailMeta(saga, t)}
        indicator={<LoungeWatchedLine text={sagaDetailTally(saga, t)} />}
        description={saga.facts.plot}
        readMoreLabel={t(TV_TEXT.readMore)}
        readLessLabel={t(TV_TEXT.readLess)}
        infoRows={infoRows(saga, t, namer)}
        secondaryFocusable={settled}
        rating={<DetailRating detail={saga} focusable={settled} />}
        actions={
          <>
            {target ? (
              <LoungeResumeButton
                {...action(DETAIL_KEYS.play)}
                title={chapterPlayLabel(target, t)}
                badge={badged ? t(TV_TEXT.chapterBadge, { arc: target.arc, chapter: target.chapter }) : null}
                titleHidden={resumes}
                progress={resumes ? chapterResumeShare(saga, target.arc, target.chapter) : null}
                timeLeft={resumes ? timeLeftLabel(chapterTimeLeft(saga, target.arc, target.chapter), t) : null}
                onPress={() => onPlay(chapterShowing(saga, target.arc, target.chapter, target.seconds))}
              />
            ) : null}
            {target && resumes ? (
              <LoungeActionButton
                {...action(DETAIL_KEYS.fromStart)}
                block
                icon="refresh"
                title={t(TV_TEXT.fromStart)}
                onPress={() => onPlay(chapterShowing(saga, target.arc, target.chapter, 0))}
              />
            ) : null}
            {saga.arcs.length > 0 ? (
              <LoungeActionButton
                {...action(DETAIL_KEYS.moreChapters)}
                block
                icon="list"
                title={t(TV_TEXT.moreChapters)}
                onPress={() => onMoreChapters(saga.id)}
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
                    title: saga.title,
                    backdropUrl: backdropOf(saga.facts),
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
          </>
        }
      />
    </View>
  );
}
