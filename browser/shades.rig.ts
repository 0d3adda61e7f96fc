import { page } from 'vitest/browser';

/** How far the lightest and the darkest shade within an element lie apart as it is drawn, from 0 to 1. */
export async function shadesOf(element: Element): Promise<number> {
  const picture = await page.screenshot({ element, save: false });
  const drawn = await createImageBitmap(await (await fetch(`data:image/png;base64,${picture}`)).blob());
  const canvas = new OffscreenCanvas(drawn.width, drawn.height).getContext('2d') as OffscreenCanvasRenderingContext2D;
  canvas.drawImage(drawn, 0, 0);
  const { data } = canvas.getImageData(0, 0, drawn.width, drawn.height);
  const greens = data.filter((_, at) => at % 4 === 1).sort();
  return ((greens.at(-1) ?? 0) - (greens[0] ?? 0)) / 255;
}
