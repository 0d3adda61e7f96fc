/** The device's own face: a text is as wide here as there, whatever this machine has installed. */
export const FACE = '"Roboto Variable", sans-serif';

/** Texts are measured as soon as they are drawn, so the face has to be there first. */
export async function loadTypeface(): Promise<void> {
  try {
    // Late, since the page's own first frame waits for every style that it begins with.
    await import('@fontsource-variable/roboto/wght.css');
    await document.fonts.load(`16px ${FACE}`);
  } catch {
    // Without it the page is still worth drawing.
  }
}
