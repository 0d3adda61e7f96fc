import type { CardKind } from './records.types';

/** Posters and logos carry their title. The picture of a match tells only its sport. */
export const artNames = (kind: CardKind): boolean => kind !== 'fixture';
