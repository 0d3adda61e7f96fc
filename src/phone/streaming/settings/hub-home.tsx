import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PREF_COPY, type PrefGroupId } from '@/features/account/settings/copy';
import { findPrefs } from '@/features/account/settings/groups';
import type { PrefsModel } from '@/features/account/settings/model';
import { openHit, type PrefIdentity, type PrefsSpot } from '@/features/account/settings/positions';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { PrefCard } from '@/phone/kit/pref-card';
import { PrefLine } from '@/phone/kit/pref-line';
import { SearchPill } from '@/phone/kit/search-pill';
import { hubLook } from './hub-look';

interface HubHomeProps {
  model: PrefsModel;
  text: string;
  onText: (text: string) => void;
  onOpen: (spot: PrefsSpot) => void;
  /** Stands between the search field and the account. */
  lead?: ReactNode;
}

/** The account and the groups of its settings, or what a search finds in them. */
export function HubHome({ model, text, onText, onOpen, lead }: HubHomeProps) {
  const t = useTexts();
  const { groups, sheet, identity } = model;
  const openGroup = (group: PrefGroupId) => onOpen({ group, section: null });
  return (
    <>
      <SearchPill
        value={text}
        onChangeText={onText}
        placeholder={t(PREF_COPY.find)}
        accessibilityLabel={t(PREF_COPY.find)}
        clearLabel={t(PREF_COPY.clearFind)}
      />
      {text.trim() ? (
        <Hits model={model} query={text.trim()} onOpen={onOpen} />
      ) : (
        <>
          {lead}
          {identity && (
            <AccountCard
              identity={identity}
              onPress={groups.some(({ id }) => id === 'account') ? () => openGroup('account') : undefined}
            />
          )}
          <PrefCard>
            {groups.map(({ id, titleKey, icon }) => (
              <PrefLine
                key={id}
                icon={icon}
                label={t(titleKey)}
                note={sheet.summaries[id] || undefined}
                onPress={() => openGroup(id)}
              />
            ))}
          </PrefCard>
        </>
      )}
    </>
  );
}

function Hits({ model, query, onOpen }: { model: PrefsModel; query: string; onOpen: (spot: PrefsSpot) => void }) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const hits = findPrefs(query, model.groups, t);
  if (hits.length === 0) {
    return (
      <StyledText muted style={styles.none}>
        {t(PREF_COPY.noMatch, { query })}
      </StyledText>
    );
  }
  const title = (groupId: PrefGroupId) => t(model.groups.find(({ id }) => id === groupId)?.titleKey ?? '');
  return (
    <PrefCard>
      {hits.map((hit) => (
        <PrefLine
          key={hit.rowId}
          label={t(hit.labelKey)}
          note={title(hit.groupId)}
          onPress={() => onOpen(openHit(hit))}
        />
      ))}
    </PrefCard>
  );
}

function AccountCard({ identity, onPress }: { identity: PrefIdentity; onPress?: () => void }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { name, initial, detail } = identity;
  const face = (
    <>
      <View style={styles.avatar}>
        <StyledText variant="heading" color={colors.onPrimary}>
          {initial}
        </StyledText>
      </View>
      <View style={styles.names}>
        <StyledText numberOfLines={1} style={styles.strong}>
          {name}
        </StyledText>
        {detail && (
          <StyledText variant="caption" muted numberOfLines={1}>
            {detail}
          </StyledText>
        )}
      </View>
      {onPress && <Icon name="chevron-right" size={styles.glyph.width} color={colors.textSecondary} />}
    </>
  );
  return onPress ? (
    <Focusable onPress={onPress} accessibilityRole="button" accessibilityLabel={name} style={styles.account}>
      {face}
    </Focusable>
  ) : (
    <View style={styles.account}>{face}</View>
  );
}

function makeStyles(palette: Palette) {
  const { colors, radius } = palette;
  const look = hubLook(palette);
  return StyleSheet.create({
    none: { marginTop: look.blockTop, paddingHorizontal: look.edge },
    account: {
      flexDirection: 'row',
      alignItems: 'center',
      marginTop: look.blockTop,
      marginHorizontal: look.edge,
      padding: look.cardPad,
      borderRadius: radius.soft,
      backgroundColor: colors.surface,
    },
    avatar: {
      alignItems: 'center',
      justifyContent: 'center',
      width: look.avatar,
      height: look.avatar,
      borderRadius: look.avatar / 2,
      backgroundColor: colors.primary,
    },
    names: { flex: 1, marginLeft: look.nameGap, marginRight: look.nameEnd },
    strong: { fontWeight: '700' },
    glyph: { width: look.glyph },
  });
}
