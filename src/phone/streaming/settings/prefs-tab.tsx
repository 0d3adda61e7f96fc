import { signoutAsk } from '@/features/account/settings/groups';
import { VIEWER_COPY } from '@/features/viewers/copy';
import { useTexts } from '@/foundation';
import { Button, Page, requestApprove } from '@/kit';

interface PrefsTabProps {
  onSignout: () => void;
}

/** The settings, with what they need to know of the other features. */
export default function PrefsTab({ onSignout }: PrefsTabProps) {
  const t = useTexts();
  return (
    <Page edges={[]}>
      <Button title={t(VIEWER_COPY.signOut)} onPress={() => requestApprove(signoutAsk(t, onSignout))} />
    </Page>
  );
}
