import { useEffect, useRef, useState } from 'react';
import { BackHandler, StyleSheet, TVFocusGuideView, View } from 'react-native';
import { device } from '@/device';
import { useLatest } from '@/foundation';
import { ApproveModalHost, FocusPrimingContext, FrontScope, questionTookBack } from '@/kit';
import type { BackFunction } from '@/lounge';
import { useIsUnplugged } from '@/state';
import { BackGuardContext } from '../back-guard';
import { useSight, useSights } from '../ledger';
import { usePrefsSync } from '../prefs-sync';
import { atSceneRoot, LIVE_SCENE, railKeyOf, type SceneSection, type SightsScene, sceneBack } from '../scenes';
import type { Sight } from '../sights.types';
import { AppPrefsPage } from './app-prefs-page';
import { ClipViewerPage } from './clip-viewer-page';
import { CreateSightPage } from './create-sight-page';
import { HealthPage } from './health-page';
import { PatrolPage } from './patrol-page';
import { PatrolPlayerPage } from './patrol-player-page';
import { SectionShell } from './section-shell';
import { SightViewPage } from './sight-view-page';
import { SightsPage } from './sights-page';
import { TimelinePage } from './timeline-page';

const SITE_QR_SIZE = 260;

interface SightsLoungeHostProps {
  appVersion: string;
  onSignout: () => void;
  onEraseMember: () => void;
  homepageUrl?: string;
}

type Guard = { current: BackFunction | null };

/** Takes the back key everywhere but on the wall. */
function useSceneBackKey(scene: SightsScene, guard: Guard, onStep: () => void): void {
  const latest = useLatest({ scene, onStep });
  useEffect(() => {
    const listener = BackHandler.addEventListener('hardwareBackPress', () => {
      if (atSceneRoot(latest.current.scene)) return false;
      if (!questionTookBack() && !guard.current?.()) latest.current.onStep();
      return true;
    });
    return () => listener.remove();
  }, [guard, latest]);
}

/** The whole screen while a member is signed in: the wall, and over it whatever else is open. */
export default function SightsLoungeHost(props: SightsLoungeHostProps) {
  const [scene, setScene] = useState(LIVE_SCENE);
  const guard: Guard = useRef<BackFunction | null>(null);
  const offline = useIsUnplugged();
  const { loaded } = useSights();
  const camera = useSight(scene.camera);
  usePrefsSync();

  // Deleted here or on the phone while it was open.
  if (scene.camera !== undefined && loaded && !camera) setScene(LIVE_SCENE);
  const back = () => setScene(sceneBack);
  useSceneBackKey(scene, guard, back);

  const select = (section: SceneSection) => {
    if (section !== 'add' || !offline) setScene({ section });
  };
  const open = (sight: Sight) => setScene({ section: 'live', camera: sight.id });
  const covered = !atSceneRoot(scene) && (scene.camera === undefined || camera !== null);
  return (
    <View style={styles.host}>
      <FrontScope front={!covered}>
        <FocusPrimingContext.Provider value={!covered}>
          <SectionShell active="live" onSelect={select} offline={offline}>
            <SightsPage onOpen={open} onCreate={() => select('add')} />
          </SectionShell>
        </FocusPrimingContext.Provider>
      </FrontScope>
      {covered && (
        <BackGuardContext.Provider value={guard}>
          <TVFocusGuideView
            autoFocus
            trapFocusUp
            trapFocusDown
            trapFocusLeft
            trapFocusRight
            style={StyleSheet.absoluteFill}
          >
            {camera ? (
              <SightViewPage camera={camera} onClose={back} onErased={back} />
            ) : scene.recording ? (
              <ClipViewerPage recording={scene.recording} onClose={back} onErased={back} />
            ) : scene.running ? (
              <PatrolPlayerPage onClose={back} />
            ) : (
              <SectionShell active={railKeyOf(scene)} onSelect={select} offline={offline}>
                <Section
                  {...props}
                  section={scene.section}
                  seen={scene.seen}
                  onScene={setScene}
                  onOpen={open}
                  onBack={back}
                />
              </SectionShell>
            )}
          </TVFocusGuideView>
        </BackGuardContext.Provider>
      )}
      <ApproveModalHost />
    </View>
  );
}

interface SectionProps extends SightsLoungeHostProps, Pick<SightsScene, 'section' | 'seen'> {
  onScene: (scene: SightsScene) => void;
  onOpen: (camera: Sight) => void;
  onBack: () => void;
}

function Section({ section, seen, onScene, onOpen, onBack, ...account }: SectionProps) {
  const { QrCode } = device();
  switch (section) {
    case 'timeline':
      return <TimelinePage seen={seen} onPlay={(recording) => onScene({ section, recording })} onClose={onBack} />;
    case 'patrol':
      return <PatrolPage onStart={() => onScene({ section, running: true })} />;
    case 'health':
      return <HealthPage />;
    case 'add':
      return <CreateSightPage onCreated={onOpen} onClose={onBack} />;
    case 'settings':
      return (
        <AppPrefsPage
          {...account}
          onOpenHealth={() => onScene({ section: 'health' })}
          renderQr={(text) => <QrCode value={text} size={SITE_QR_SIZE} color="black" backgroundColor="white" />}
        />
      );
    case 'live':
      return null;
  }
}

const styles = StyleSheet.create({ host: { flex: 1 } });
