/** Routes by method and path; a segment that begins with ":" stands for any one segment. */
export type RouteTable<E> = Record<string, (exchange: E) => unknown>;

interface Route<E> {
  method: string;
  segments: string[];
  run: (exchange: E) => unknown;
}

export interface Match<E> {
  run: (exchange: E) => unknown;
  parts: Record<string, string>;
}

export class Router<E> {
  private readonly routes: Route<E>[] = [];

  constructor(...tables: RouteTable<E>[]) {
    for (const table of tables) {
      for (const [name, run] of Object.entries(table)) {
        const [method = '', path = ''] = name.split(' ');
        this.routes.push({ method, segments: path.split('/'), run });
      }
    }
  }

  find(method: string, segments: readonly string[]): Match<E> | null {
    for (const route of this.routes) {
      if (route.method !== method || route.segments.length !== segments.length) continue;
      const parts: Record<string, string> = {};
      const fits = route.segments.every((wanted, place) => {
        const given = segments[place] as string;
        if (!wanted.startsWith(':')) return wanted === given;
        parts[wanted.slice(1)] = given;
        return true;
      });
      if (fits) return { run: route.run, parts };
    }
    return null;
  }
}
