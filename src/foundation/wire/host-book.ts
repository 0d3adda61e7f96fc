import { NotSettledFault } from './faults';

export type QueryPairs = Readonly<Record<string, string | number | boolean | null | undefined>>;

function queryText(query: QueryPairs | undefined): string {
  const pairs = Object.entries(query ?? {})
    .filter(([, value]) => value != null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(`${value}`)}`);
  return pairs.length > 0 ? `?${pairs.join('&')}` : '';
}

const withoutLead = (path: string) => path.replace(/^\/+/, '');

/** The service's current hosts; every address is built here. */
export class HostBook {
  readonly #seed: string;
  readonly #scheme: string;
  #aimed: { main: string; named: ReadonlyMap<string, string> };

  constructor(seed: string, scheme = 'https') {
    this.#seed = seed;
    this.#scheme = scheme;
    this.#aimed = { main: seed, named: new Map() };
  }

  aim(main: string, named: Readonly<Record<string, string>> = {}): void {
    this.#aimed = { main, named: new Map(Object.entries(named).filter(([, host]) => host)) };
  }

  rewind(): void {
    this.aim(this.#seed);
  }

  mainHost(): string {
    return this.#aimed.main;
  }

  hostFor(name: string): string | null {
    return this.#aimed.main ? this.subName(name) : null;
  }

  owns(host: string): boolean {
    const { main, named } = this.#aimed;
    if (!main) return false;
    const asked = host.toLowerCase();
    const own = main.toLowerCase();
    if (asked === own || asked.endsWith(`.${own}`)) return true;
    return [...named.values()].some((one) => one.toLowerCase() === asked);
  }

  apiUrl(route: string, query?: QueryPairs): string {
    return `${this.#scheme}://${this.settled()}/api/${withoutLead(route)}${queryText(query)}`;
  }

  subUrl(name: string, path: string, query?: QueryPairs): string {
    this.settled();
    return `${this.#scheme}://${this.subName(name)}/${withoutLead(path)}${queryText(query)}`;
  }

  subUrlOrNull(name: string, path: string, query?: QueryPairs): string | null {
    return this.#aimed.main ? this.subUrl(name, path, query) : null;
  }

  settled(): string {
    if (!this.#aimed.main) throw new NotSettledFault();
    return this.#aimed.main;
  }

  subName(name: string): string {
    return this.#aimed.named.get(name) ?? `${name}.${this.#aimed.main}`;
  }
}
