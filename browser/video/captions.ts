const REDRAW_MS = 100;

export interface CaptionStyle {
  /** In the layout's units. */
  fontSize: number;
  lift: number;
  delayMs: number;
}

const MARKUP = /<[^>]*>/g;

/** Draws captions itself: the browser's own can be neither lifted nor delayed. */
export class CaptionLayer {
  readonly #video: HTMLVideoElement;
  readonly #box: HTMLElement;
  #style: CaptionStyle = { fontSize: 40, lift: 0, delayMs: 0 };
  #timer: ReturnType<typeof setInterval> | undefined;
  #shown = '';

  constructor(video: HTMLVideoElement, box: HTMLElement) {
    this.#video = video;
    this.#box = box;
  }

  set(style: CaptionStyle): void {
    this.#style = style;
    this.#box.style.fontSize = `${style.fontSize}px`;
    this.#box.style.paddingBottom = `${style.lift}px`;
  }

  show(on: boolean): void {
    clearInterval(this.#timer);
    this.#timer = on ? setInterval(() => this.#draw(), REDRAW_MS) : undefined;
    this.#draw();
  }

  #draw(): void {
    const track = this.#timer && [...this.#video.textTracks].find(({ mode }) => mode !== 'disabled');
    const at = this.#video.currentTime - this.#style.delayMs / 1000;
    const lines = [...(track?.cues ?? [])]
      .filter(({ startTime, endTime }) => startTime <= at && at < endTime)
      .map((cue) => (cue as VTTCue).text.replace(MARKUP, ''));
    const text = lines.join('\n');
    if (text === this.#shown) return;
    this.#shown = text;
    this.#box.replaceChildren(...(text ? [this.#plate(text)] : []));
  }

  #plate(text: string): HTMLElement {
    const plate = document.createElement('span');
    plate.textContent = text;
    plate.style.cssText = 'background:rgba(0,0,0,.55);padding:.1em .4em;border-radius:.15em;white-space:pre-line';
    return plate;
  }
}
