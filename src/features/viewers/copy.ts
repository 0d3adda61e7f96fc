import { type BirthField, type BirthIssue, JUNIOR_AGE_CAP } from './birth';
import type { ViewerKind } from './records.types';

export const VIEWER_COPY = {
  nameless: 'qi16amh2',
  switchViewer: 'qbbgi1h7',
  signOut: 'qkjv0fma',
  signOutTitle: 'q832ga1s',
} as const;

export const CHOOSER_COPY = {
  title: 'qeawryfu',
  add: 'q5are51u',
  edit: 'q2d3lrvh',
  done: 'q1whujtq',
  fault: 'qc0z1nrq',
  retry: 'qeco3vup',
} as const;

export const EDITOR_COPY = {
  change: 'q8lxo873',
  create: 'qdpis5cr',
  remove: 'qd5rh0ti',
  removing: 'qfqw01s3',
  emblem: 'q2gnvxxg',
  noEmblems: 'qdlk2jxx',
  emblemNeeded: 'qk7pe3vu',
  name: 'qjcrjov1',
  nameHint: 'q1nhozpg',
  nameTaken: 'q34n8g4c',
  kind: 'qfwjst0y',
  birth: 'q9r9i2ai',
  birthNeeded: 'qt59x3mz',
  settings: 'q80r7l21',
  audioFilter: 'qeyopadv',
  audioFilterHint: 'q7cx1u0j',
  on: 'qee0kyl6',
  off: 'q56tgolq',
  failed: 'q86iyihy',
  save: 'qb85hgkw',
  saving: 'qmxrsk4e',
  back: 'qdeqd43k',
  removeTitle: 'qbrt0r2m',
  removeBody: 'qc4ha6qb',
  removeApprove: 'q9klkyuu',
} as const;

export const BIRTH_FIELD_ORDER = ['day', 'month', 'year'] as const satisfies readonly BirthField[];
export const BIRTH_FIELD_LABEL: Record<BirthField, string> = { day: 'q25tdrds', month: 'qcvik4r2', year: 'qhzo8ezh' };

export const KIND_CHIP_ORDER = ['grown', 'junior'] as const satisfies readonly ViewerKind[];
export const KIND_LABEL: Record<ViewerKind, string> = { grown: 'q6tmxgki', junior: 'q3osjmsl' };

const ISSUE_COPY: Record<BirthIssue, string> = { invalid: 'q14iix7c', tooOld: 'q729vhjn' };

export function birthIssueText(t: (key: string, values?: { age: number }) => string, issue: BirthIssue): string {
  return t(ISSUE_COPY[issue], { age: JUNIOR_AGE_CAP });
}
