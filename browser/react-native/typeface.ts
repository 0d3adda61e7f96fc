import sheet from '@fontsource-variable/roboto/wght.css?url';

/** The device's own face: a text is as wide here as there, whatever this machine has installed. */
export const FACE = '"Roboto Variable", sans-serif';

/** Texts are measured as soon as they are drawn, so the face has to be there first. */
export async function loadTypeface(): Promise<void> {
  // Late, since the page's own first frame waits for every style that it begins with.
  const link = document.createElement('link');
  link.rel = 'stylesheet';
  link.href = sheet;
  // Without it the page is still worth drawing.
  await new Promise((settle) => {
    link.onload = settle;
    link.onerror = settle;
    document.head.append(link);
  });
  await document.fonts.load(`16px ${FACE}`).catch(() => {});
}

/** All else is there: who has waited for so long more would rather read in another face. */
const PATIENCE_MS = 5000;

export const inTime = (typeface: Promise<void>): Promise<unknown> =>
  Promise.race([typeface, new Promise((settle) => setTimeout(settle, PATIENCE_MS))]);
