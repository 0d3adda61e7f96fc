export const PLAYER_COPY = {
  back: 'qdeqd43k',
  pause: 'q465xj4l',
  play: 'q4tyu127',
  /** Takes `seconds`, as does `stepForward`. */
  stepBack: 'qb2m2aj3',
  stepForward: 'q6q7wmx5',
  previous: 'q4i0qwez',
  next: 'q2xx27wd',
  lock: 'qb9jiirs',
  unlock: 'qlpr69tl',
  pictureInPicture: 'qdu8nlck',
  cast: 'q5pby4bh',
  multiview: 'q6y8d0hk',
  live: 'qgdsqbmz',
  slow: 'q9g6hxcj',
  retry: 'qhp6k781',
} as const;

export const AIRPLAY_TEXT = { playing: 'qdrlo8d9', stalledTitle: 'qihbv9cs', stalledBody: 'q61l7j5p' } as const;
