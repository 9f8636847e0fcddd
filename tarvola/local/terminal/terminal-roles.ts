import { Translator } from '#web/shared/format/translator';
import { roleRank } from '#web/shared/roles/share-roles';

type Item = { role?: string } | undefined;

/** The user has at least this role on one of the items. */
export function hasRole(least: 'DATA_MANAGER' | 'DEVICE_MANAGER', ...items: Item[]): boolean {
  return items.some((item) => roleRank(item?.role) >= roleRank(least));
}

/** The label of the first role that the user has on these items. */
export function roleLabel(...items: Item[]): string {
  return Translator.role(items.find((item) => item?.role)?.role) || 'No permission';
}
