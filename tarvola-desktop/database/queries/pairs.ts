import { Lib } from '#desktop/support/lib';
import type { KeyPair, OneOrMany } from '../schema/row-class';

export type Ids = OneOrMany<string | number>;

/** Matches the signed-in user's rows, and none while nobody is signed in. */
export function ownPair(): KeyPair<'userEmail'> {
  return ['userEmail', Lib.userEmail || []];
}

/** Matches rows by id. A missing id matches nothing: it must never widen a statement to the whole table. */
export function idPair(ids: Ids | null | undefined): KeyPair<'id'> {
  return ['id', ids ?? []];
}
