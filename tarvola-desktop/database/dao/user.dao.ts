/*
 * Reads and changes the signed-in user's account, preferences and selection, each held in a row of
 * its own. A change is written from the record and then read back, so callers get what the
 * database holds and not what they passed in.
 */
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { UserDto, UserSelectionDto } from '#common/records/account/user';
import type { ItemTarget } from '#common/records/enumerations/item';
import { Check } from '../checks/check';
import { UserPreferencesEntity } from '../entities/account/user-preferences.entity';
import { UserSelectionEntity } from '../entities/account/user-selection.entity';
import { UserEntity } from '../entities/account/user.entity';
import { SelectQuery } from '../queries/select.query';
import { UpdateQuery } from '../queries/update.query';

/**
 * A target without an entry here makes `updateSelectedGroup` return undefined without writing
 * anything.
 */
const GROUP_FIELDS: Partial<Record<ItemTarget, 'selectedAnimalGroupId' | 'selectedCollarGroupId'>> = {
  animalGroup: 'selectedAnimalGroupId',
  collarGroup: 'selectedCollarGroupId',
};

/** The signed-in user's account, preferences and selection. */
export class UserDao {
  static get(): Promise<UserDto | undefined> {
    return SelectQuery.dto.own(UserEntity);
  }

  static async update(user: UserDto): Promise<UserDto> {
    Check.id(user?.id);
    // The entity takes over the newsletter alone, so a changed name in `user` is not stored, and
    // the record read back still has the old one.
    await UpdateQuery.ownFromDto(UserEntity, user);
    return Check.found(await UserDao.get());
  }

  static getPreferences(): Promise<UserPreferencesDto | undefined> {
    return SelectQuery.dto.own(UserPreferencesEntity);
  }

  /** The cloud numbers the preferences of a new user with the first change. */
  static async setPreferences(preferences: UserPreferencesDto): Promise<UserPreferencesDto> {
    // Needs the full set of preferences, because those missing from the record are emptied.
    await UpdateQuery.ownFromDto(UserPreferencesEntity, preferences);
    return Check.found(await UserDao.getPreferences());
  }

  static getSelection(): Promise<UserSelectionDto | undefined> {
    return SelectQuery.dto.own(UserSelectionEntity);
  }

  static async updateSelectedIds(ids: number[]) {
    Check.ids(ids, true);
    return select('selectedTreeviewNodes', ids);
  }

  static async updateSelectedTab(tab: string) {
    Check.string(tab);
    return select('selectedTreeviewTab', tab);
  }

  /** No selected trap group is kept. */
  static async updateSelectedGroup(groupTarget: ItemTarget, id: number): Promise<number | null | undefined> {
    Check.id(id);
    const field = GROUP_FIELDS[groupTarget];
    // For `collarGroup` and 2 this writes `selectedCollarGroupId: 2` and returns the stored 2.
    return field && select(field, id);
  }
}

/**
 * Changes one field of the selection and returns its stored value. The computed key builds a
 * record with that field alone, and the entity's update leaves the columns of absent fields as
 * they are. The nodes `[3, 17]` are kept as the text `3,17` and come back as numbers.
 */
async function select<Field extends keyof UserSelectionDto>(field: Field, value: UserSelectionDto[Field]) {
  await UpdateQuery.ownFromDto(UserSelectionEntity, { [field]: value });
  return (await UserDao.getSelection())?.[field];
}
