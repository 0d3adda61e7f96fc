import { Spinner } from '@/kit';
import { useSavedSignin } from '@/shell/launch/saved-signin';
import { SendToLoungePage } from './send-to-lounge-page';

/** A television gets the sign-in that this phone keeps. */
export default function LoungeLayer({ onReturn }: { onReturn: () => void }) {
  const signin = useSavedSignin(true);
  return signin === undefined ? <Spinner /> : <SendToLoungePage storedCreds={signin} onReturn={onReturn} />;
}
