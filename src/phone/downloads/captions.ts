const TIMING = /^.*-->.*$/m;

/** A cue without its number: the pieces of one playlist each count from the beginning. */
const cueOf = (block: string): string => block.slice(Math.max(0, block.search(TIMING)));

/** The pieces of a caption track as one file: one header, and each cue once. */
export function joinCaptions(pieces: readonly string[]): string {
  const seen = new Set<string>();
  const blocks: string[] = [];
  for (const [index, piece] of pieces.entries()) {
    const [header = 'WEBVTT', ...rest] = piece
      .replace(/^\uFEFF/, '')
      .replace(/\r\n?/g, '\n')
      .split(/\n{2,}/)
      .map((block) => block.trim());
    if (index === 0) blocks.push(header);
    for (const block of rest) {
      const cue = cueOf(block);
      if (!cue || seen.has(cue)) continue;
      seen.add(cue);
      blocks.push(cue);
    }
  }
  return `${blocks.join('\n\n')}\n`;
}
