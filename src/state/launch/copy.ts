/** What a launch station is called: the actions that choose it and drop it, and its badge. */
export const LAUNCH_COPY = { set: 'q9icsnk1', clear: 'q9t94d5q', badge: 'q8io3m47' } as const;
