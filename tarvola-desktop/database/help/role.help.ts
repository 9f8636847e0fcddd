/*
 * Ranks the share roles by their place in `RoleEnum`, so the declaration order there is the rule.
 * `HIGHEST_FIRST` reverses it, and a lower index means a higher role. Roles may come bare or in a
 * record, and a text outside the enum has no rank.
 */
import { RoleEnum } from '#common/records/role';

/** A role, or a record that carries one. */
export type RoleOrShare = string | { role?: string | null };

const HIGHEST_FIRST: readonly RoleEnum[] = Object.values(RoleEnum).toReversed();

function roleOf(value: RoleOrShare): string | null | undefined {
  return typeof value === 'string' ? value : value.role;
}

/** The order of the share roles. */
export class RoleHelp {
  /** The roles that can be given to a user, from the lowest. */
  static all(): RoleEnum[] {
    return RoleHelp.allHigher(RoleEnum.ANIMAL_READER).reverse();
  }

  static isValue(text: unknown): text is RoleEnum {
    return RoleHelp.all().some((role) => role === text);
  }

  /** The roles above the given one, from the highest. */
  static allHigher(role: RoleEnum): RoleEnum[] {
    // `READER` at index 3 yields the three roles above it. An unknown role has index -1, and
    // without `Math.max` the slice would return all roles but the last.
    return HIGHEST_FIRST.slice(0, Math.max(HIGHEST_FIRST.indexOf(role), 0));
  }

  /**
   * Without a role the answer is false even when no minimum is asked; without a minimum any role
   * passes, unknown ones included.
   */
  static isAtLeast(is: RoleOrShare | null | undefined, atLeast: RoleEnum | null | undefined): boolean {
    if (!is) {
      return false;
    }
    if (!atLeast) {
      return true;
    }
    const rank = HIGHEST_FIRST.findIndex((role) => role === roleOf(is));
    return rank >= 0 && rank <= HIGHEST_FIRST.indexOf(atLeast);
  }

  static higher(first: RoleEnum | undefined, second: RoleEnum): RoleEnum {
    return first && RoleHelp.isAtLeast(first, second) ? first : second;
  }

  static highest(values: readonly RoleOrShare[]): RoleEnum | undefined {
    const present = new Set(values.map(roleOf));
    return HIGHEST_FIRST.find((role) => present.has(role));
  }

  static includesOwner(values: readonly RoleOrShare[]): boolean {
    return RoleHelp.highest(values) === RoleEnum.OWNER;
  }

  /**
   * Counts only a fall to `READER` from `DATA_MANAGER` or above; `OWNER` to `DATA_MANAGER` gives
   * false.
   */
  static isDowngraded(oldRole: RoleEnum | undefined, newRole: RoleEnum | undefined): boolean {
    return RoleHelp.isAtLeast(oldRole, RoleEnum.DATA_MANAGER) && newRole === RoleEnum.READER;
  }

  static isUpgraded(oldRole: RoleEnum | undefined, newRole: RoleEnum | undefined): boolean {
    return RoleHelp.isDowngraded(newRole, oldRole);
  }
}
