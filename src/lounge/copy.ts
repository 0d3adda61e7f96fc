export const PICKER_COPY = { switchOff: 'qd12q46j', switchOn: 'q4f5dzwn' } as const;
export const TAB_MOVE_COPY = { hint: 'qg74jx0e', left: 'q63crf4s', right: 'q77iy52e' } as const;
export const LOUNGE_RETRY_KEY = 'qhp6k781';
