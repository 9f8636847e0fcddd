import type { ItemTarget } from '#common/records/enumerations/item';
import { Check } from '#desktop/database/checks/check';

/** Lets a handler see only the words that name a kind of item: they end up in cloud paths and choose tables. */
export function withTarget<Args extends unknown[], Result>(handle: (target: ItemTarget, ...args: Args) => Result) {
  return (target: ItemTarget, ...args: Args): Result => {
    Check.item.target(target);
    return handle(target, ...args);
  };
}
