/*
 * Reads share rows of one item kind and shapes them for the callers. Apart from the count, the
 * reads run through `find`, which turns an optional address, item numbers and roles into key
 * pairs, passes the rows through a filter for the kind and sorts them. The methods differ in the
 * filters they hand over and in whether they return rows, numbers, roles or transfer records. For
 * display, `toDtos` cuts a share list down to what the reader's own role permits, and `dtosMap`
 * does the same for many items at once.
 */
import type { ShareDto } from '#common/records/items/share';
import { RoleEnum } from '#common/records/role';
import { Lib } from '#desktop/support/lib';
import { SortUtil } from '#desktop/support/sort.util';
import { ShareEntity } from '../../entities/items/share.entity';
import { splitItemId } from '../../help/item-id';
import { ItemHelp, type ItemKind } from '../../help/item.help';
import { RoleHelp } from '../../help/role.help';
import { ShareHelp } from '../../help/share.help';
import { type KeyPair, type OneOrMany, toList } from '../../schema/row-class';
import { SelectBaseQuery } from './select-base.query';

type Numbers = OneOrMany<number> | undefined;

interface ShareFilter {
  email?: string;
  ids?: Numbers;
  roles?: readonly RoleEnum[];
  noJoins?: boolean;
}

/** Matches the shares of one address, in whatever letter case; an empty address matches none. */
export function emailPair(email: string | undefined): KeyPair<'userEmail'> {
  // In a key pair undefined lifts the restriction, while an empty list matches no row. Turning
  // both undefined and '' into [] keeps a delete or update by address from reaching the shares of
  // every user.
  return ['userEmail', email?.toLowerCase() || []];
}

async function find(kind: ItemKind, { email, ids, roles, noJoins }: ShareFilter): Promise<ShareEntity[]> {
  // Absent and empty differ here. An undefined address or undefined `ids` restricts nothing,
  // whereas '' or an empty `ids` list finds nothing. Roles are the exception: they arrive from
  // rest parameters, so an empty list means that the caller named none, and it is turned into
  // undefined.
  const pairs: KeyPair[] = [
    email === undefined ? ['userEmail', undefined] : emailPair(email),
    ['id', ids === undefined ? undefined : ItemHelp.toItemIds(kind, toList(ids))],
    ['role', roles?.length ? roles : undefined],
  ];
  const shares = await SelectBaseQuery.keyValuesMany(ShareEntity, pairs, { noJoins });
  // Without `ids` the statement says nothing about the kind, so `all` reads the rows of other
  // kinds too; they have to be sorted out here.
  return SortUtil.shares(ShareHelp.filterTarget(kind, shares));
}

/** Reads the share rows of one item kind. Lists come with the highest role first, then by address. */
export class SelectShareQuery {
  static all(kind: ItemKind): Promise<ShareEntity[]> {
    return find(kind, {});
  }

  static async allIds(kind: ItemKind): Promise<number[]> {
    return ShareHelp.toIds(await find(kind, { noJoins: true }));
  }

  /**
   * An address that is undefined at run time becomes '', which finds nothing. Passed on as
   * undefined it would match the shares of all users, and the first row would be that of whoever
   * has the highest role.
   */
  static async one(kind: ItemKind, email: string, id: number): Promise<ShareEntity | undefined> {
    return (await find(kind, { email: email ?? '', ids: [id] }))[0];
  }

  static own(kind: ItemKind, id: number): Promise<ShareEntity | undefined> {
    return SelectShareQuery.one(kind, Lib.userEmail, id);
  }

  static ownRole(kind: ItemKind, id: number): Promise<RoleEnum | undefined> {
    return SelectShareQuery.role(kind, Lib.userEmail, id);
  }

  static async role(kind: ItemKind, email: string, id: number): Promise<RoleEnum | undefined> {
    return (await find(kind, { email: email ?? '', ids: [id], noJoins: true })).at(0)?.role;
  }

  /** An absent address, absent numbers and no roles each restrict nothing. */
  static many(kind: ItemKind, email?: string, ids?: Numbers, ...roles: RoleEnum[]): Promise<ShareEntity[]> {
    return find(kind, { email, ids, roles });
  }

  /**
   * Without a signed-in user the address is '', so the result is empty rather than the shares of
   * everybody.
   */
  static owns(kind: ItemKind, ids?: Numbers, ...roles: RoleEnum[]): Promise<ShareEntity[]> {
    return find(kind, { email: Lib.userEmail, ids, roles });
  }

  static async ownIds(kind: ItemKind, ...roles: RoleEnum[]): Promise<number[]> {
    return ShareHelp.toIds(await find(kind, { email: Lib.userEmail, roles, noJoins: true }));
  }

  /**
   * The roles come in the order of `find`, highest first, and a number without an own share adds
   * none, so they cannot be matched to `ids` by position.
   */
  static async ownRoles(kind: ItemKind, ids: readonly number[]): Promise<RoleEnum[]> {
    return (await find(kind, { email: Lib.userEmail, ids, noJoins: true })).map(({ role }) => role);
  }

  static byId(kind: ItemKind, id: number): Promise<ShareEntity[]> {
    return find(kind, { ids: [id] });
  }

  static async otherById(kind: ItemKind, id: number): Promise<ShareEntity[]> {
    return (await SelectShareQuery.byId(kind, id)).filter((share) => !isOwn(share));
  }

  static countById(kind: ItemKind, id: number): Promise<number> {
    return SelectBaseQuery.keyValuesCount(ShareEntity, [['id', ItemHelp.toItemId(kind, id)]]);
  }

  static async dtos(kind: ItemKind, id: number, ownRole: RoleEnum | undefined): Promise<ShareDto[]> {
    return SelectShareQuery.toDtos(await find(kind, { ids: [id], noJoins: true }), ownRole);
  }

  /** The share list as a user with `ownRole` may see it: below data manager, only the managers and oneself. */
  static toDtos(shares: readonly ShareEntity[], ownRole: RoleEnum | undefined): ShareDto[] {
    const seesAll = RoleHelp.isAtLeast(ownRole, RoleEnum.DATA_MANAGER);
    const shown = shares.flatMap((share) => {
      // Animal readers see themselves as plain readers. The rows of other animal readers keep
      // their role and are dropped below, even for an owner. For an animal reader e beside owner
      // z, data manager b and readers c and d, the list is z, b, e.
      const role = ownRole === RoleEnum.ANIMAL_READER && isOwn(share) ? RoleEnum.READER : share.role;
      const isVisible = seesAll || isOwn(share) || RoleHelp.isAtLeast(role, RoleEnum.DATA_MANAGER);
      return isVisible && role !== RoleEnum.ANIMAL_READER ? [{ userEmail: share.userEmail, role }] : [];
    });
    return SortUtil.shares(shown).map(({ userEmail, role }) => ({ email: userEmail, role }));
  }

  /** The share lists of all items of the user's own shares, by item number, from one read. */
  static async dtosMap(kind: ItemKind, ownShares: readonly ShareEntity[]): Promise<Map<number, ShareDto[]>> {
    // Without own shares the answer is an empty map, and no statement is needed.
    const shares = ownShares.length ? await find(kind, { ids: ShareHelp.toIds(ownShares), noJoins: true }) : [];
    const byItem = Map.groupBy(shares, ({ id }) => id);
    // Each list is cut by the user's role on that very item, so the same person may see all shares
    // of one item and only the managers of another. The item number is split off the stored id, as
    // 1 from 'animal_1'.
    return new Map(
      ownShares.map(({ id, role }) => [splitItemId(id)[1], SelectShareQuery.toDtos(byItem.get(id) ?? [], role)]),
    );
  }
}

function isOwn(share: ShareEntity): boolean {
  // Only the signed-in address is lowered here, so the comparison relies on rows that hold their
  // address in lower case.
  return share.userEmail === Lib.userEmail.toLowerCase();
}
