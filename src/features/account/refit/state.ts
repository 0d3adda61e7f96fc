import { useCallback, useEffect, useState } from 'react';
import type { PackageInstaller } from '@/device';
import { traceAloud, useLatest } from '@/foundation';
import { useDeps } from '@/state';
import { type AppStateLike, refitDriver, watchRefit } from './driver';
import {
  checkRefit,
  NO_REFIT,
  type RefitSetup,
  type RefitStep,
  type RefitVerdict,
  refitKey,
  refitShare,
  refitShown,
  snoozeMark,
} from './refit';

/** Whether a newer release is due. Putting it off holds until the application ends. */
export function useRefit(appState: AppStateLike, setup: RefitSetup) {
  const { client, session } = useDeps();
  const [verdict, setVerdict] = useState<RefitVerdict | null>(null);
  const [mark, setMark] = useState<string | null>(null);
  useEffect(() => {
    const { appId, os, tv, installed, installer } = setup;
    traceAloud(`[refit] ${refitKey(appId, os, tv)} on ${os}: ${installed}, installed by ${installer ?? 'n/a'}`);
    let open = true;
    const take = (next: RefitVerdict) => {
      if (open) setVerdict(next);
    };
    const stop = watchRefit(session, appState, () => {
      checkRefit(client, setup).then(take, () => take(NO_REFIT));
    });
    return () => {
      open = false;
      stop();
    };
  }, [client, session, appState, setup]);
  const snooze = useCallback(() => {
    if (verdict) setMark(snoozeMark(verdict));
  }, [verdict]);
  return { verdict, shown: refitShown(verdict, mark), snooze };
}

/** The way from the press to the installed release. */
export function useRefitFit(
  target: string | null,
  fitter: PackageInstaller | null,
  appState: AppStateLike,
  openLink: (url: string) => void,
) {
  const [step, setStep] = useState<RefitStep>('rest');
  const [share, setShare] = useState<number | null>(null);
  const latest = useLatest({ fitter, openLink, setStep, setShare });
  const [driver] = useState(() => refitDriver(() => latest.current));
  useEffect(() => {
    if (!fitter) return undefined;
    const leave = fitter.onProgress((progress) => setShare(refitShare(progress)));
    return () => {
      leave();
      fitter.cancel();
    };
  }, [fitter]);
  useEffect(() => {
    if (step !== 'grant' && step !== 'install') return undefined;
    const listener = appState.addEventListener('change', (state) => {
      if (state === 'active') void driver.resume(step);
    });
    return () => listener.remove();
  }, [step, appState, driver]);
  return { step, share, press: () => void driver.press(step, target) };
}
