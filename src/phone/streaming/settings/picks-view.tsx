import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PREF_COPY } from '@/features/account/settings/copy';
import { picksCount } from '@/features/account/settings/groups';
import type { PickSection } from '@/features/account/settings/sheet';
import { useTexts } from '@/foundation';
import { Focusable, type Palette, StyledText, usePaletteStyles } from '@/kit';
import { PrefCard } from '@/phone/kit/pref-card';
import { PrefLine } from '@/phone/kit/pref-line';
import { SearchPill } from '@/phone/kit/search-pill';
import { TickDot } from '@/phone/kit/tick-dot';
import { hubLook } from './hub-look';
import { findPicks, tickTally } from './hub-rules';

/** The categories of one catalogue, ticked where the viewer sees them. */
export function PicksView({ section }: { section: PickSection }) {
  const t = useTexts();
  const { look, ...styles } = usePaletteStyles(makeStyles);
  const { bottom } = useSafeAreaInsets();
  const [text, setText] = useState('');
  const { ticks, on, total } = tickTally(section);
  return (
    <>
      <SearchPill
        value={text}
        onChangeText={setText}
        placeholder={t(PREF_COPY.findCategories)}
        accessibilityLabel={t(PREF_COPY.findCategories)}
        clearLabel={t(PREF_COPY.clearFind)}
      />
      <View style={styles.tally}>
        <StyledText muted>{picksCount(on, total, t)}</StyledText>
        <Focusable onPress={section.showAll} hitSlop={8} accessibilityRole="button" style={styles.tap}>
          <StyledText style={styles.strong} tKey={PREF_COPY.showAll} />
        </Focusable>
      </View>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ paddingBottom: bottom + look.picksFloor }}
      >
        <PrefCard>
          {findPicks(section.catalog, text).map(({ id, name }) => {
            const ticked = ticks.has(`${id}`);
            return (
              <PrefLine
                key={id}
                label={name}
                checked={ticked}
                end={<TickDot on={ticked} />}
                onPress={() => section.toggleKey(`${id}`)}
              />
            );
          })}
        </PrefCard>
        <StyledText variant="caption" muted tKey={PREF_COPY.picksHint} style={styles.hint} />
      </ScrollView>
    </>
  );
}

function makeStyles(palette: Palette) {
  const look = hubLook(palette);
  return {
    look,
    ...StyleSheet.create({
      tally: {
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'space-between',
        paddingHorizontal: look.tallyX,
        paddingTop: look.tallyTop,
        paddingBottom: look.tallyBelow,
      },
      tap: { paddingVertical: look.tallyTap },
      strong: { fontWeight: '700' },
      hint: { marginTop: look.hintTop, paddingHorizontal: look.tallyX },
    }),
  };
}
