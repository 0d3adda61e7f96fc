import { Button, Page } from '@/kit';
import type { MemberHostProps } from '@/shell/launch/launch-router';

/** The whole phone experience of a member with cameras. */
export default function CameraPhoneHost({ onSignout }: MemberHostProps) {
  return (
    <Page edges={['top', 'bottom', 'left', 'right']}>
      <Button title="…" onPress={onSignout} />
    </Page>
  );
}
