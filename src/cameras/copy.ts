/** Text keys of the camera mode. */
export const SIGHT_COPY = { signOut: 'qkjv0fma' } as const;
