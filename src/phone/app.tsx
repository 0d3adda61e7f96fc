import { useTexts } from '@/foundation';
import { ApproveModalHost, OfflinePage } from '@/kit';
import { Late, latePage } from '@/shell/late-page';
import { LAUNCH_COPY } from '@/shell/launch/copy';
import { type LaunchPages, LaunchRouter } from '@/shell/launch/launch-router';
import { ServicesRoot } from '@/shell/services-root';

const signinPage = latePage(() => import('./streaming/sign-in/signin-page'));

const PAGES: LaunchPages = {
  passHost: latePage(() => import('./shell/streaming-host')),
  memberHost: latePage(() => import('./shell/camera-host')),
  signin: {
    warm: signinPage.warm,
    draw: (ways) => (
      <>
        <Late page={signinPage} {...ways} />
        <ApproveModalHost />
      </>
    ),
  },
  drawUnplugged: (ways) => <Unplugged {...ways} />,
};

/** The root of the phone. */
export function PhoneApp() {
  return (
    <ServicesRoot isTV={false}>
      <LaunchRouter pages={PAGES} />
    </ServicesRoot>
  );
}

function Unplugged({ retry, retrying, signOut }: Parameters<LaunchPages['drawUnplugged']>[0]) {
  const t = useTexts();
  return (
    <OfflinePage onRetry={retry} retrying={retrying} secondaryLabel={t(LAUNCH_COPY.signOut)} onSecondary={signOut} />
  );
}
