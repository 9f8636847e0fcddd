/*
 * Reads the item ids of shares, either to take out their numbers or to keep the shares of one
 * kind.
 */
import { splitItemId } from './item-id';
import { ItemHelp, type ItemKind } from './item.help';

export class ShareHelp {
  /** The item numbers of the shares. */
  static toIds(shares: readonly { id: string }[]): number[] {
    return shares.map(({ id }) => splitItemId(id)[1]);
  }

  static filterTarget<Share extends { id: string }>(kind: ItemKind, shares: readonly Share[]): Share[] {
    const word = ItemHelp.toString(kind);
    // The whole word has to match, so `collarGroup_3` is not taken for a collar.
    return shares.filter(({ id }) => splitItemId(id)[0] === word);
  }
}
