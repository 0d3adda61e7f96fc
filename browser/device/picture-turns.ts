import { betweenPresses } from '../react-native/list/idle-slices';

/** So many pictures load at a time; the others wait for a pause between key presses. */
const AT_ONCE = 2;
const REMEMBERED = 600;

/** What waits, the newest last: it is what the viewer looks at. */
const waiting = new Map<HTMLImageElement, string>();
const loading = new Set<HTMLImageElement>();
/** Addresses that the browser still holds; they show at once. */
const seen = new Set<string>();

function ended({ currentTarget }: Event): void {
  const image = currentTarget as HTMLImageElement;
  seen.add(image.src);
  if (seen.size > REMEMBERED) seen.delete(seen.values().next().value as string);
  free(image);
}

function free(image: HTMLImageElement): void {
  if (loading.delete(image) && waiting.size > 0) betweenPresses(loadNext);
}

function loadNext(): boolean {
  const [image, address] = [...waiting].at(-1) ?? [];
  if (!image || !address || loading.size >= AT_ONCE) return false;
  waiting.delete(image);
  loading.add(image);
  image.addEventListener('load', ended, { once: true });
  image.addEventListener('error', ended, { once: true });
  image.src = address;
  return loading.size < AT_ONCE && waiting.size > 0;
}

/**
 * Loads a picture when its turn comes. The page reads every picture on the thread that answers the keys: a row of them
 * at once would hold up the next press. Answers the function that gives up the turn.
 */
export function showInTurn(image: HTMLImageElement, address: string): () => void {
  if (seen.has(new URL(address, location.href).href)) image.src = address;
  else {
    waiting.set(image, address);
    betweenPresses(loadNext);
  }
  return () => {
    waiting.delete(image);
    free(image);
  };
}
