export const BULLETIN_COPY = {
  close: 'qepxe1hu',
  back: 'qdeqd43k',
  submit: 'qjbhtfvm',
  open: 'qbtktnt1',
  scanToContinue: 'q38ztlu3',
  scanToOpen: 'qevart7z',
  requiredPrompt: 'qipim6gq',
  moreBelow: 'q1zpnrp4',
} as const;
