/** Where cells begin along their list, in the content's own units. `count` as index gives the end of the last cell. */
export interface Places {
  startOf(index: number): number;
}

type ItemLayout = (index: number) => { length: number; offset: number };

export function givenPlaces(layout: ItemLayout, count: number): Places {
  return {
    startOf: (index) => {
      if (index < count) return layout(index).offset;
      if (count === 0) return 0;
      const { offset, length } = layout(count - 1);
      return offset + length;
    },
  };
}

/** Learns lengths from drawn cells; those never drawn count as the average of the others. */
export class MeasuredPlaces implements Places {
  /** Padding and header before the first cell. */
  lead = 0;
  readonly #lengths: (number | undefined)[] = [];
  #sum = 0;
  #known = 0;
  #starts: number[] = [];

  knows(index: number): boolean {
    return this.#lengths[index] !== undefined;
  }

  learn(index: number, length: number): void {
    const before = this.#lengths[index];
    if (before === length) return;
    this.#sum += length - (before ?? 0);
    if (before === undefined) this.#known += 1;
    this.#lengths[index] = length;
    this.#starts = [];
  }

  startOf(index: number): number {
    const starts = this.#starts;
    if (starts.length === 0) starts.push(0);
    const average = this.#average();
    for (let at = starts.length; at <= index; at++) {
      starts.push((starts[at - 1] as number) + (this.#lengths[at - 1] ?? average));
    }
    return this.lead + (starts[index] as number);
  }

  #average(): number {
    return this.#known > 0 ? this.#sum / this.#known : 0;
  }
}

/** The cell that lies at a position; the nearest one for positions beyond the ends. */
export function cellAt(places: Places, count: number, position: number): number {
  let low = 0;
  let high = Math.max(0, count - 1);
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (places.startOf(middle) <= position) low = middle;
    else high = middle - 1;
  }
  return low;
}
