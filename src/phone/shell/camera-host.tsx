import { Button, Page } from '@/kit';
import type { MemberHostProps } from '@/shell/launch/launch-router';
import { StashHome } from '../downloads/stash-home';

/** The whole phone experience of a member with cameras. */
export default function CameraPhoneHost({ onSignout }: MemberHostProps) {
  return (
    <StashHome>
      <Page edges={['top', 'bottom', 'left', 'right']}>
        <Button title="…" onPress={onSignout} />
      </Page>
    </StashHome>
  );
}
