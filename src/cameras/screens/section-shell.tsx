import type { ReactNode } from 'react';
import { Image, StyleSheet, TVFocusGuideView } from 'react-native';
import { brandLogo } from '@/assets';
import { useTexts } from '@/foundation';
import { Page, SideNavRail, StatusChip } from '@/kit';
import { SIGHT_COPY } from '../copy';
import type { SceneRailKey } from '../scenes';

const RAIL = [
  { key: 'live', icon: 'grid' },
  { key: 'timeline', icon: 'calendar' },
  { key: 'patrol', icon: 'refresh' },
  { key: 'settings', icon: 'sliders' },
] as const satisfies readonly { key: SceneRailKey; icon: string }[];

interface SectionShellProps {
  active: SceneRailKey;
  onSelect: (key: SceneRailKey) => void;
  offline: boolean;
  children: ReactNode;
}

/** The rail of the camera mode beside one of its sections. */
export function SectionShell({ active, onSelect, offline, children }: SectionShellProps) {
  const t = useTexts();
  return (
    <Page edges={[]}>
      <TVFocusGuideView autoFocus trapFocusUp trapFocusDown trapFocusLeft style={styles.rail}>
        <SideNavRail
          items={RAIL.map(({ key, icon }) => ({ key, icon, label: t(SIGHT_COPY[key]) }))}
          activeKey={active}
          onSelect={onSelect}
          preferActiveFocus
          header={<Image source={brandLogo} resizeMode="contain" style={styles.logo} />}
          footer={offline && <StatusChip tone="flag" label={t(SIGHT_COPY.offline)} />}
          style={styles.fill}
        />
      </TVFocusGuideView>
      <TVFocusGuideView autoFocus trapFocusUp trapFocusDown trapFocusRight style={styles.content}>
        {children}
      </TVFocusGuideView>
    </Page>
  );
}

const RAIL_WIDTH = 340;
const styles = StyleSheet.create({
  rail: { position: 'absolute', top: 0, bottom: 0, left: 0, width: RAIL_WIDTH },
  content: { flex: 1, marginLeft: RAIL_WIDTH },
  fill: { flex: 1 },
  logo: { width: '100%', height: 52 },
});
