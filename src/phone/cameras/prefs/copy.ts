/** Text keys of the camera mode's settings, beside those that they share with the television. */
export const MEMBER_PREFS_COPY = {
  cameras: 'qi0xsai0',
  health: 'q392zpoz',
  more: 'q2mbabo2',
  sendToLounge: 'qcmqjeug',
} as const;
