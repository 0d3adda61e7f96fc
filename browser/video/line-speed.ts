import Hls, { type Events, type FragBufferedData } from 'hls.js';
import { isRecent } from '@/foundation';
import { isStored } from '../device/file-store';

/** A piece that is there at once came out of a store, and so may one that was loaded before. */
const AT_ONCE_MS = 10;
const MOST_PIECES = 1000;
/** After so much time of loading, what was loaded before counts half. */
const HALF_MS = 4000;
/** Later somebody else may use the line. */
const KNOWN_MS = 60_000;
/** A first piece then takes at most this share of the time that it plays. */
const START_SHARE = 1 / 3;

/** So many times faster than believed each piece has to come. */
const FASTER = 2;
/** And for so long, or the quality would change all the time on a line that goes up and down. */
const WATCHED_MS = { first: 11_000, again: 44_000 };
/** A line that is slow again so soon goes up and down. */
const SOON_MS = 5 * 60_000;
/** What they have shown then counts like one piece that took so long, and all before it no more. */
const ANEW_MS = 500;

interface Loaded {
  bits: number;
  ms: number;
}

const speedOf = ({ bits, ms }: Loaded) => (bits * 1000) / ms;

/** What came over the line of late, for all streams. */
export const line = { bits: 0, ms: 0, at: 0, pieces: new Set<string>() };
/** Whose piece came last. */
let newest: SpeedWatch | undefined;

/** Bits per second with which a stream begins whose owner names none. */
export function startSpeed(): number | undefined {
  return line.ms > 0 && isRecent(line.at, KNOWN_MS) ? speedOf(line) * START_SHARE : undefined;
}

function noteLoaded({ bits, ms }: Loaded, isAgain: boolean): void {
  const share = 0.5 ** (ms / HALF_MS);
  // What may come out of a store shows no faster line.
  const shown = isAgain ? Math.min(bits, (speedOf(line) * ms) / 1000) : bits;
  line.bits = line.bits * share + shown;
  line.ms = line.ms * share + ms;
  line.at = Date.now();
}

function isLoadedAgain({ url, sn }: FragBufferedData['frag']): boolean {
  const { pieces } = line;
  // Many pieces may lie in one file, and a broadcast may give new ones the addresses of old ones.
  const name = `${url} ${sn}`;
  const isKnown = pieces.has(name);
  if (pieces.size === MOST_PIECES) pieces.clear();
  pieces.add(name);
  return isKnown;
}

/**
 * The library weighs a piece by the time that it took, and those of a poor quality come at once: it would take minutes to
 * believe that a line is fast again.
 */
export class SpeedWatch extends Hls.DefaultConfig.abrController {
  /** The pieces that came faster than believed, one after the other. */
  #faster: (Loaded & { since: number }) | null = null;
  #watchedMs = WATCHED_MS.first;
  /** What was believed because of them. */
  #raised = { at: 0, bps: 0 };

  protected override onFragBuffered(event: Events.FRAG_BUFFERED, data: FragBufferedData): void {
    super.onFragBuffered(event, data);
    const { type, sn, url, stats } = data.frag;
    const { start, first, end } = stats.loading;
    if (type !== 'main' || sn === 'initSegment' || stats.aborted || isStored(url) || end - start < AT_ONCE_MS) return;
    const bits = stats.loaded * 8;
    const isAgain = isLoadedAgain(data.frag);
    noteLoaded({ bits, ms: end - start }, isAgain);
    if (isAgain) return;
    // Of several streams each seems to have the line for itself.
    const isAlone = newest === this;
    newest = this;

    const believed = this.bwEstimator.getEstimate();
    if (believed * FASTER < this.#raised.bps) {
      this.#watchedMs = isRecent(this.#raised.at, SOON_MS) ? WATCHED_MS.again : WATCHED_MS.first;
      this.#raised.bps = 0;
    }
    // Like the library it leaves out the usual wait for the first byte.
    const wait = Math.min(first - start, this.bwEstimator.getEstimateTTFB());
    const piece = { bits, ms: Math.max(end - start - wait, AT_ONCE_MS) };
    if (!isAlone || speedOf(piece) < believed * FASTER) {
      this.#faster = null;
      return;
    }
    this.#faster ??= { since: start, bits: 0, ms: 0 };
    this.#faster.bits += piece.bits;
    this.#faster.ms += piece.ms;
    if (end - this.#faster.since < this.#watchedMs) return;
    const bps = speedOf(this.#faster);
    this.resetEstimator(bps);
    this.bwEstimator.sample(ANEW_MS, (bps * ANEW_MS) / 8000);
    this.#raised = { at: Date.now(), bps };
    this.#faster = null;
  }
}
