import { Spinner } from '@/kit';
import { SendToLoungePage } from '@/phone/streaming/sign-in/send-to-lounge-page';
import { useSavedSignin } from '@/shell/launch/saved-signin';

/** A television gets the sign-in that this phone keeps. */
export default function LoungeLayer({ onReturn }: { onReturn: () => void }) {
  const signin = useSavedSignin(true);
  return signin === undefined ? <Spinner /> : <SendToLoungePage storedCreds={signin} onReturn={onReturn} />;
}
