import { useTexts } from '@/foundation';
import { PrefCard } from '@/phone/kit/pref-card';
import { PrefLine } from '@/phone/kit/pref-line';
import { STASH_COPY } from './copy';
import { useStashCoordinator } from './stashes';

/** The way to the downloads, for a page of settings. */
export function StashEntry({ onOpen }: { onOpen: () => void }) {
  const t = useTexts();
  if (!useStashCoordinator().canCopy) return null;
  return (
    <PrefCard>
      <PrefLine icon="download" label={t(STASH_COPY.downloads)} onPress={onOpen} />
    </PrefCard>
  );
}
