import {
  frozenFault,
  hostFault,
  linkFault,
  missingFault,
  type PlayFault,
  startFault,
  stoppedFault,
  timeoutFault,
} from './play-fault';
import type { PlaybackView } from './playback';
import type { ProjectorPhase } from './projector.types';

type Shown = Pick<PlaybackView, 'link' | 'cause' | 'hostStatus' | 'started' | 'slow' | 'timedOut'>;

function faultOf({ link, cause, hostStatus, started, timedOut }: Shown): PlayFault | null {
  if (link.kind === 'failed') return linkFault(link.error);
  if (link.kind === 'found' && !link.url) return missingFault();
  switch (cause) {
    case 'start':
      return startFault();
    case 'stopped':
      return stoppedFault();
    case 'timeout':
      return timeoutFault();
    case 'frozen':
    case 'offline':
      return frozenFault(cause === 'offline');
    case 'refused':
      return hostFault(hostStatus);
    case null:
      return !started && timedOut ? timeoutFault() : null;
  }
}

export function phaseOf(view: Shown): ProjectorPhase {
  const fault = faultOf(view);
  if (fault) return { kind: 'fault', fault };
  return view.started ? { kind: 'ready' } : { kind: 'loading', slow: view.slow };
}

/** The fault in one word, for the crumbs. */
export function faultWord({ link, cause }: Shown): string {
  if (cause) return cause;
  if (link.kind === 'failed') return 'link';
  return link.kind === 'found' && !link.url ? 'missing' : 'timeout';
}
