import { useEffect } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { SIGHT_COPY, SIGHT_PREFS_COPY } from '@/cameras/copy';
import { askErase, askSignout } from '@/cameras/leave-questions';
import { useMemberLanguagePick } from '@/cameras/prefs-sync';
import { probeReach, twoDigits, useTexts } from '@/foundation';
import { Focusable, Page, type Palette, StyledText, usePaletteStyles } from '@/kit';
import { PickSheet } from '@/phone/kit/pick-sheet';
import { SettingGroup } from '@/phone/kit/setting-group';
import { SettingRow } from '@/phone/kit/setting-row';
import { useIsUnplugged } from '@/state';
import { PHONE_SIGHT_COPY } from '../copy';
import { useOwnSnapshots } from '../snapshots/own-snapshots';
import { TabMasthead } from '../tab-masthead';
import { MEMBER_PREFS_COPY } from './copy';

/** What is left out has no row. */
interface PrefsTabProps {
  appVersion?: string;
  onSignout: () => void;
  onOpenHomepage?: () => void;
  homepageLabel?: string;
  onEraseMember?: () => void;
  /** Leads to signing a television in with this phone. */
  onSendToLounge?: () => void;
  onSnapshots?: () => void;
  onHealth?: () => void;
}

/** The settings of the camera mode. */
export default function PrefsTab({
  appVersion,
  onSignout,
  onEraseMember,
  onSnapshots,
  onHealth,
  ...doors
}: PrefsTabProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { onOpenHomepage, homepageLabel, onSendToLounge } = doors;
  const offline = useIsUnplugged();
  useEffect(() => void probeReach(), []);
  const online = { disabled: offline, sublabel: offline ? t(SIGHT_COPY.noNetwork) : undefined };
  return (
    <Page>
      <TabMasthead title={t(SIGHT_COPY.settings)} />
      <ScrollView contentContainerStyle={styles.page}>
        <ApplicationGroup appVersion={appVersion} />
        {(onSnapshots || onHealth) && (
          <SettingGroup title={t(MEMBER_PREFS_COPY.cameras)}>
            {onSnapshots && <SnapshotsRow onPress={onSnapshots} />}
            {onHealth && <SettingRow icon="speed" label={t(MEMBER_PREFS_COPY.health)} onPress={onHealth} />}
          </SettingGroup>
        )}
        {(onSendToLounge || onOpenHomepage) && (
          <SettingGroup title={t(MEMBER_PREFS_COPY.more)}>
            {onSendToLounge && (
              <SettingRow {...online} icon="tv" label={t(MEMBER_PREFS_COPY.sendToLounge)} onPress={onSendToLounge} />
            )}
            {onOpenHomepage && (
              <SettingRow
                {...online}
                icon="link"
                label={t(SIGHT_PREFS_COPY.website)}
                value={homepageLabel}
                onPress={onOpenHomepage}
              />
            )}
          </SettingGroup>
        )}
        <SettingGroup title={t(SIGHT_PREFS_COPY.account)}>
          <SettingRow
            icon="logout"
            label={t(SIGHT_PREFS_COPY.signOut)}
            destructive
            chevron={false}
            onPress={() => askSignout(onSignout)}
          />
        </SettingGroup>
        {onEraseMember && (
          <Focusable
            style={styles.erase}
            hitSlop={8}
            accessibilityRole="button"
            accessibilityLabel={t(SIGHT_PREFS_COPY.erase)}
            onPress={() => askErase(onEraseMember, { redFirst: true })}
          >
            <StyledText variant="mono" muted style={styles.eraseText}>
              {t(SIGHT_PREFS_COPY.erase)}
            </StyledText>
          </Focusable>
        )}
      </ScrollView>
    </Page>
  );
}

function ApplicationGroup({ appVersion }: { appVersion?: string }) {
  const t = useTexts();
  const pick = useMemberLanguagePick();
  return (
    <>
      <SettingGroup title={t(SIGHT_PREFS_COPY.application)}>
        <SettingRow icon="globe" label={t(SIGHT_PREFS_COPY.language)} value={pick.label} onPress={pick.show} />
        <SettingRow icon="info" label={t(SIGHT_PREFS_COPY.version)} value={appVersion ? `v${appVersion}` : '—'} />
      </SettingGroup>
      <PickSheet
        visible={pick.open}
        title={t(SIGHT_PREFS_COPY.language)}
        options={pick.options}
        selectedKey={pick.selectedKey}
        onSelect={pick.choose}
        onClose={pick.hide}
      />
    </>
  );
}

function SnapshotsRow({ onPress }: { onPress: () => void }) {
  const t = useTexts();
  const count = twoDigits(useOwnSnapshots().length);
  return <SettingRow icon="camera" label={t(PHONE_SIGHT_COPY.snapshots)} value={count} onPress={onPress} />;
}

function makeStyles({ space }: Palette) {
  return StyleSheet.create({
    page: { paddingTop: space.lg, paddingBottom: space.xl },
    erase: { alignSelf: 'flex-start', marginHorizontal: space.md, paddingVertical: space.sm },
    eraseText: { textDecorationLine: 'underline' },
  });
}
