import { useState } from 'react';
import { Modal, ScrollView, StyleSheet, TextInput, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { birthIssueText, EDITOR_COPY, KIND_CHIP_ORDER, KIND_LABEL } from '@/features/viewers/copy';
import { VIEWER_NAME_MAX } from '@/features/viewers/drafts';
import { EmblemHero } from '@/features/viewers/emblem-tiles';
import { useViewerForm, type ViewerFormEvents } from '@/features/viewers/form';
import type { Viewer } from '@/features/viewers/records.types';
import { useTexts } from '@/foundation';
import { Button, GlyphButton, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { fitScroll } from '@/phone/kit/fit-scroll';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { SettingRow } from '@/phone/kit/setting-row';
import { SplitControl } from '@/phone/kit/split-control';
import { BirthFields } from './birth-fields';
import { PHONE_VIEWER_COPY } from './copy';
import { EmblemGallery } from './emblem-gallery';

const COLUMN_WIDTH = 360;

interface ViewerEditorProps extends ViewerFormEvents {
  /** Missing for a new viewer. */
  viewer?: Viewer;
  onBack: () => void;
}

/** Changes a viewer, or makes a new one. */
export function ViewerEditor({ viewer, onBack, ...events }: ViewerEditorProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const form = useViewerForm(viewer, events);
  const { editing, busy, birthIssue } = form;
  const [picking, setPicking] = useState(false);
  const closeGallery = () => setPicking(false);
  return (
    <LayerFrame>
      <View style={styles.header}>
        <StyledText
          variant="heading"
          numberOfLines={1}
          accessibilityRole="header"
          tKey={editing ? EDITOR_COPY.change : EDITOR_COPY.create}
        />
        {editing && (
          <GlyphButton
            icon="trash"
            tint={colors.error}
            accessibilityLabel={t(EDITOR_COPY.remove)}
            disabled={busy}
            onPress={form.remove}
            style={styles.corner}
          />
        )}
      </View>
      <ScrollView {...fitScroll} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
        <EmblemHero
          url={form.emblemUrl}
          name={form.name}
          viewerNumber={viewer?.number}
          accessibilityLabel={t(EDITOR_COPY.emblem)}
          onPress={() => setPicking(true)}
        />
        {form.emblemMissing && <StyledText muted style={styles.centred} tKey={EDITOR_COPY.emblemNeeded} />}
        <View style={styles.section}>
          <TextInput
            accessibilityLabel={t(EDITOR_COPY.name)}
            value={form.name}
            onChangeText={form.setName}
            placeholder={t(EDITOR_COPY.nameHint)}
            placeholderTextColor={colors.textTertiary}
            selectionColor={colors.primary}
            autoCapitalize="words"
            autoCorrect={false}
            maxLength={VIEWER_NAME_MAX}
            style={styles.name}
          />
          {form.nameTaken && <Complaint tKey={EDITOR_COPY.nameTaken} />}
        </View>
        <View style={styles.section}>
          <StyledText variant="overline" tKey={PHONE_VIEWER_COPY.kind} />
          <SplitControl
            shape="pill"
            options={KIND_CHIP_ORDER.map((kind) => ({ key: kind, label: t(KIND_LABEL[kind]) }))}
            selectedKey={form.kind}
            onChange={form.setKind}
          />
        </View>
        {form.kind === 'junior' && (
          <View style={styles.section}>
            <BirthFields birth={form.birth} onPick={form.pickBirth} />
            {birthIssue && (
              <StyledText variant="caption" color={colors.error} style={styles.centred}>
                {birthIssueText(t, birthIssue)}
              </StyledText>
            )}
          </View>
        )}
        {editing && (
          <View style={styles.section}>
            <StyledText variant="overline" tKey={EDITOR_COPY.settings} />
            <View style={styles.card}>
              <SettingRow
                noRule
                label={t(EDITOR_COPY.audioFilter)}
                sublabel={form.canFilter ? undefined : t(EDITOR_COPY.audioFilterHint)}
                toggle={form.audioFilter}
                onToggle={form.setAudioFilter}
              />
            </View>
          </View>
        )}
      </ScrollView>
      {form.failed && <Complaint tKey={EDITOR_COPY.failed} />}
      <View style={styles.footer}>
        <Button
          variant="ghost"
          shape="soft"
          title={t(PHONE_VIEWER_COPY.cancel)}
          disabled={busy}
          onPress={onBack}
          style={styles.share}
        />
        <Button
          variant="ink"
          shape="soft"
          title={t(busy ? EDITOR_COPY.saving : EDITOR_COPY.save)}
          disabled={!form.canSave}
          onPress={form.save}
          style={styles.share}
        />
      </View>
      <Modal visible={picking} animationType="slide" onRequestClose={closeGallery}>
        <SafeAreaProvider>
          <EmblemGallery
            selectedId={form.emblemId}
            onPick={(id) => {
              form.pickEmblem(id);
              closeGallery();
            }}
            onClose={closeGallery}
          />
        </SafeAreaProvider>
      </Modal>
    </LayerFrame>
  );
}

export default ViewerEditor;

function Complaint({ tKey }: { tKey: string }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return <StyledText variant="caption" color={colors.error} tKey={tKey} style={styles.centred} />;
}

function makeStyles({ colors, controlHeight, radius, spacing, typography }: Palette) {
  return StyleSheet.create({
    header: {
      alignItems: 'center',
      justifyContent: 'center',
      minHeight: controlHeight,
      marginTop: spacing(2),
      paddingHorizontal: spacing(16),
    },
    corner: { position: 'absolute', right: spacing(4) },
    page: { alignItems: 'center', gap: spacing(6), padding: spacing(4) },
    section: { width: '100%', maxWidth: COLUMN_WIDTH, gap: spacing(2) },
    name: {
      minHeight: controlHeight,
      paddingHorizontal: spacing(4),
      borderRadius: radius.soft,
      backgroundColor: colors.surface,
      color: colors.textPrimary,
      fontSize: typography.subtitle.fontSize,
      textAlign: 'center',
    },
    card: { borderRadius: radius.soft, backgroundColor: colors.surface },
    centred: { textAlign: 'center', marginHorizontal: spacing(4) },
    footer: {
      flexDirection: 'row',
      alignSelf: 'center',
      gap: spacing(3),
      width: '100%',
      maxWidth: COLUMN_WIDTH + spacing(8),
      padding: spacing(4),
    },
    share: { flex: 1, minWidth: 0 },
  });
}
