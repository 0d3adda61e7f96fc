const TAIL_LENGTH = 48;

/** The end of an address's path: enough to tell two streams apart, without the keys of a signed link. */
export function linkTail(url: string | null | undefined): string | null {
  const tail = url?.split(/[?#]/, 1)[0]?.split('/').at(-1);
  return tail ? tail.slice(-TAIL_LENGTH) : null;
}
