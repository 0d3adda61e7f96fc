export const SEEK_BAR_COPY = { label: 'q4kqixpg', value: 'q1cb3frh' } as const;
