import { useState } from 'react';
import { StyleSheet, TVFocusGuideView } from 'react-native';
import { useTexts, useTextsLanguage } from '@/foundation';
import { type Palette, usePaletteStyles } from '@/kit';
import { LoungeFilterChip, LoungeFilterGroup, LoungeNumberBox } from '@/lounge';
import { FIND_ERA_LABEL, FIND_FILTER_COPY, FIND_LADDER_COPY } from '../copy';
import {
  type DraftAction,
  type FilterDraft,
  LADDER_FIELDS,
  LADDERS,
  type LadderField,
  sampleText,
  type TypedField,
} from '../filter-draft';
import { FIND_ERAS } from '../filters';
import { genrePicked } from '../genres';
import { useFindGenres } from '../state';

interface DraftProps {
  draft: FilterDraft;
  dispatch: (action: DraftAction) => void;
}

/** The groups of a filter panel, over any draft. */
export function FindFilterFields({ draft, dispatch, leadFocus = false }: DraftProps & { leadFocus?: boolean }) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const genres = useFindGenres();
  // Genres that come late leave focus where the viewer has it.
  const [leadGroup] = useState(genres.length > 0 ? 'genre' : 'era');
  const leads = (group: string, index: number) => leadFocus && index === 0 && group === leadGroup;
  const { picked, typed } = draft;
  const typeIn = (field: TypedField) => (raw: string) => dispatch({ do: 'type', field, raw });
  return (
    <>
      {genres.length > 0 ? (
        <LoungeFilterGroup title={t(FIND_FILTER_COPY.genres)}>
          {genres.map((genre, index) => (
            <LoungeFilterChip
              key={genre.key}
              label={genre.label}
              selected={genrePicked(picked.categoryIds, genre)}
              hasTVPreferredFocus={leads('genre', index)}
              onPress={() => dispatch({ do: 'genre', genre })}
            />
          ))}
        </LoungeFilterGroup>
      ) : null}
      <LoungeFilterGroup title={t(FIND_FILTER_COPY.era)}>
        {FIND_ERAS.map((era, index) => (
          <LoungeFilterChip
            key={era}
            label={t(FIND_ERA_LABEL[era])}
            selected={picked.era === era}
            hasTVPreferredFocus={leads('era', index)}
            onPress={() => dispatch({ do: 'era', era })}
          />
        ))}
      </LoungeFilterGroup>
      {picked.era === 'custom' ? (
        // As wide as the chips above: an arrow from any of them meets it.
        <TVFocusGuideView autoFocus style={styles.years}>
          <LoungeNumberBox placeholder={t(FIND_FILTER_COPY.from)} value={typed.from} onChangeText={typeIn('from')} />
          <LoungeNumberBox placeholder={t(FIND_FILTER_COPY.to)} value={typed.to} onChangeText={typeIn('to')} />
        </TVFocusGuideView>
      ) : null}
      {LADDER_FIELDS.map((field) => (
        <Ladder key={field} field={field} draft={draft} dispatch={dispatch} />
      ))}
    </>
  );
}

function Ladder({ field, draft, dispatch }: DraftProps & { field: LadderField }) {
  const t = useTexts();
  const language = useTextsLanguage();
  const styles = usePaletteStyles(makeStyles);
  const { filter, steps } = LADDERS[field];
  const { title, step: stepText, values } = FIND_LADDER_COPY[field];
  const owns = draft.owns[field];
  return (
    <>
      <LoungeFilterGroup title={t(title)}>
        {steps.map((step) => (
          <LoungeFilterChip
            key={step}
            label={step === 0 ? t(FIND_FILTER_COPY.any) : t(stepText, values(step))}
            selected={!owns && draft.picked[filter] === step}
            onPress={() => dispatch({ do: 'step', field, value: step })}
          />
        ))}
        <LoungeFilterChip
          label={t(FIND_FILTER_COPY.custom)}
          selected={owns}
          onPress={() => dispatch({ do: 'own', field })}
        />
      </LoungeFilterGroup>
      {owns ? (
        <TVFocusGuideView autoFocus style={styles.own}>
          <LoungeNumberBox
            placeholder={sampleText(field, language)}
            value={draft.typed[field]}
            decimal={field === 'score'}
            mark={t(FIND_FILTER_COPY.atLeast)}
            onChangeText={(raw) => dispatch({ do: 'type', field, raw })}
          />
        </TVFocusGuideView>
      ) : null}
    </>
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    years: { flexDirection: 'row', gap: spacing(3), marginTop: spacing(3) },
    own: { marginTop: spacing(3) },
  });
}
