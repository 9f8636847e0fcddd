import type { ItemTarget } from '#common/records/enumerations/item';
import type { PositionDto } from '#common/records/events/position';
import type { RoleEnum } from '#common/records/role';
import { Lib } from '#desktop/support/lib';
import { UserEntity } from '../entities/account/user.entity';
import { ItemEntity } from '../entities/items/item.entity';
import { ShareEntity } from '../entities/items/share.entity';
import { InsertQuery } from '../queries/insert.query';

/** Stores the user's row and makes them the signed-in user. */
export async function signIn(email = 'ann@example.org'): Promise<void> {
  await InsertQuery.do(UserEntity.fromEmail(email));
  Lib.userEmail = email;
}

/** Gives the signed-in user a role on items, named "<kind> <number>". Writes no kind rows. */
export async function grant(kind: ItemTarget, ids: readonly number[], role: RoleEnum = 'OWNER'): Promise<void> {
  await InsertQuery.do(ids.map((id) => ItemEntity.fromDto(kind, { id, name: `${kind} ${id}` })));
  await InsertQuery.orSync(ids.map((id) => Object.assign(ShareEntity.fromItemDto(kind, { id }), { role })));
}

/** The time text of an hour, counted from the start of 2024. */
export function hour(hours: number): string {
  return new Date(Date.UTC(2024, 0, 1, hours)).toISOString();
}

/** A valid position as the cloud sends it. */
export function cloudPosition(idDevice: number, hours: number, fields: Partial<PositionDto> = {}): PositionDto {
  return {
    idData: idDevice * 1_000_000 + hours,
    idDevice,
    acquisitionTime: hour(hours),
    scts: hour(hours + 1),
    originCode: 'IRIDIUM',
    fixType: 'THREE_D_FIX_VALIDATED',
    latitude: 52 + (hours % 1000) / 1000,
    longitude: 13,
    altitude: 40,
    isValid: true,
    ...fields,
  };
}
