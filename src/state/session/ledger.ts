import {
  type CallerCard,
  type DevicePersona,
  setDebugInsights,
  setDebugTraceCapturing,
  setWireTrace,
} from '@/foundation';

export interface LedgerSetup {
  clientKind: string;
  appLabel?: string;
  release?: string;
  hardware?: DevicePersona;
}

/** Bare host names. */
export interface PassHosts {
  mainApi: string;
  storage?: string;
  proxy?: string;
  tvAuth?: string;
  updater?: string;
}

/** The signed-in pass. */
export interface PassFrame {
  hosts: PassHosts;
  username: string;
  /** The key of the address seals. */
  sealKey: string | null;
}

/** The pass's logo addresses; never both null. */
export interface PassMarque {
  small: string | null;
  large: string | null;
}

/** What a sign-in on the pass host gives. */
export interface PassGrant {
  /** The authorization text, scheme included. */
  bearer: string;
  tickerToken: string | null;
  marque: PassMarque | null;
}

export interface VisitSnapshot {
  bearer: string | null;
  tickerToken: string | null;
  viewer: number | null;
  pass: PassFrame | null;
  passMarque: PassMarque | null;
  /** The service refused the last pass. */
  passRefused: boolean;
  /** It did so because of the password. */
  passwordRefused: boolean;
  devView: boolean;
}

type Watcher = (snapshot: VisitSnapshot) => void;

const BLANK: VisitSnapshot = {
  bearer: null,
  tickerToken: null,
  viewer: null,
  pass: null,
  passMarque: null,
  passRefused: false,
  passwordRefused: false,
  devView: false,
};

function switchTraces(on: boolean): void {
  setWireTrace(on);
  setDebugTraceCapturing(on);
  setDebugInsights(on);
}

/** Holds the signed-in state. A snapshot is never altered: each change makes a new object. */
export class VisitLedger {
  readonly #setup: LedgerSetup;
  readonly #watchers = new Set<Watcher>();
  #now = BLANK;
  #ends = 0;

  constructor(setup: LedgerSetup) {
    this.#setup = setup;
  }

  release(): string | null {
    return this.#setup.release || null;
  }

  callerCard(): CallerCard {
    const { bearer, tickerToken, viewer } = this.#now;
    const { clientKind, release, appLabel, hardware } = this.#setup;
    return {
      authHeader: bearer,
      tickerToken,
      viewer,
      clientKind,
      release: release ?? null,
      appLabel: appLabel ?? null,
      hardware: hardware ?? null,
      visit: this.#ends,
    };
  }

  readonly snapshot = (): VisitSnapshot => this.#now;

  setBearer(bearer: string | null): void {
    this.#shift({ bearer });
  }

  setViewer(viewer: number | null): void {
    if (viewer !== this.#now.viewer) this.#shift({ viewer });
  }

  openPass(pass: PassFrame, { bearer, tickerToken, marque }: PassGrant): void {
    this.#shift({ pass, passRefused: false, passwordRefused: false, bearer, tickerToken, passMarque: marque });
  }

  renewPass({ bearer, tickerToken, marque }: PassGrant): void {
    this.#shift({ bearer, tickerToken, passMarque: marque });
  }

  closePass(refused = false, wrongPassword = false): void {
    const traced = this.#now.devView;
    this.#ends += 1;
    this.#shift({ ...BLANK, passRefused: refused, passwordRefused: wrongPassword });
    if (traced) switchTraces(false);
  }

  dropPassRefusal(): void {
    if (this.#now.passRefused) this.#shift({ passRefused: false, passwordRefused: false });
  }

  /** Rises with every closing: a long step compares it after each wait. */
  passClosings(): number {
    return this.#ends;
  }

  setDevView(on: boolean): void {
    this.#shift({ devView: on });
    switchTraces(on);
  }

  wipe(): void {
    this.#ends += 1;
    this.#shift(BLANK);
    switchTraces(false);
  }

  readonly admit = (watcher: Watcher): (() => void) => {
    this.#watchers.add(watcher);
    return () => {
      this.#watchers.delete(watcher);
    };
  };

  #shift(change: Partial<VisitSnapshot>): void {
    this.#now = { ...this.#now, ...change };
    // One watcher may remove another.
    for (const watcher of [...this.#watchers]) if (this.#watchers.has(watcher)) watcher(this.#now);
  }
}
