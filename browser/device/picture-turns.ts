import { betweenPresses } from '../react-native/list/idle-slices';

/** So many pictures load at a time; the others wait for a pause between key presses. */
const AT_ONCE = 2;
const REMEMBERED = 600;

interface Turn {
  address: string;
  /** Pictures that were drawn together. */
  group: number;
  /** Until the browser tells otherwise. */
  inSight: boolean;
}

const waiting = new Map<HTMLImageElement, Turn>();
const loading = new Set<HTMLImageElement>();
/** Addresses that the browser still holds; they show at once. */
const seen = new Set<string>();
let group = 0;
let drawing = false;

const sight = new IntersectionObserver((changes) => {
  for (const { target, isIntersecting } of changes) {
    const turn = waiting.get(target as HTMLImageElement);
    if (turn) turn.inSight = isIntersecting;
  }
});

/** What the viewer sees comes first, then what was drawn last; both as one reads. */
function goesBefore(a: HTMLImageElement, b: HTMLImageElement): boolean {
  const [one, other] = [waiting.get(a), waiting.get(b)];
  if (!one || !other) return one !== undefined;
  if (one.inSight !== other.inSight) return one.inSight;
  if (!one.inSight && one.group !== other.group) return one.group > other.group;
  return (a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
}

function ended({ currentTarget }: Event): void {
  const image = currentTarget as HTMLImageElement;
  const there = hideEmpty(image);
  if (there) {
    seen.add(image.getAttribute('src') as string);
    if (seen.size > REMEMBERED) seen.delete(seen.values().next().value as string);
  }
  free(image);
}

/** The browser draws a silver frame where a picture is missing. */
function hideEmpty(image: HTMLImageElement): boolean {
  const there = image.naturalWidth > 0;
  image.style.visibility = there ? '' : 'hidden';
  return there;
}

function free(image: HTMLImageElement): void {
  if (loading.delete(image) && waiting.size > 0) betweenPresses(loadNext);
}

function leave(image: HTMLImageElement): void {
  waiting.delete(image);
  sight.unobserve(image);
}

function loadNext(): boolean {
  const [image, ...others] = waiting.keys();
  if (!image || loading.size >= AT_ONCE) return false;
  const next = others.reduce((first, other) => (goesBefore(other, first) ? other : first), image);
  const { address } = waiting.get(next) as Turn;
  leave(next);
  loading.add(next);
  next.src = address;
  return loading.size < AT_ONCE && waiting.size > 0;
}

function currentGroup(): number {
  if (!drawing) {
    drawing = true;
    group += 1;
    queueMicrotask(() => {
      drawing = false;
    });
  }
  return group;
}

/**
 * Loads a picture when its turn comes. The page reads every picture on the thread that answers the keys: a row of them
 * at once would hold up the next press. Answers the function that gives up the turn.
 */
export function showInTurn(image: HTMLImageElement, address: string): () => void {
  hideEmpty(image);
  image.addEventListener('load', ended);
  image.addEventListener('error', ended);
  if (seen.has(address)) image.src = address;
  else {
    // Another one would stand there until its own has come: the crest of one team beside the name of the next.
    image.style.visibility = 'hidden';
    waiting.set(image, { address, group: currentGroup(), inSight: true });
    sight.observe(image);
    betweenPresses(loadNext);
  }
  return () => {
    image.removeEventListener('load', ended);
    image.removeEventListener('error', ended);
    leave(image);
    free(image);
  };
}
