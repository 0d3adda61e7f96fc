/** Whether the way to the internet is up, by the newest probe that answered. */
interface LinkCheck {
  send(): void;
  /** The fallback counts until a probe has answered. */
  isDown(fallback: boolean): boolean;
}

export function linkCheck(probe: () => Promise<boolean>): LinkCheck {
  let newest = 0;
  let down: boolean | null = null;
  return {
    send: () => {
      newest += 1;
      const mine = newest;
      probe().then(
        (reachable) => {
          if (mine === newest) down = !reachable;
        },
        // A probe that fails says nothing about the link.
        () => {},
      );
    },
    isDown: (fallback) => down ?? fallback,
  };
}
