import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import { ErrorEnum } from '#common/error.enum';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { AnimalDto } from '#common/records/items/animal';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DropOffDto } from '#common/records/items/device';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import { TimeUtil } from '#desktop/support/time.util';
import { CollarEntity } from '../entities/devices/collar.entity';
import { DropOffEntity } from '../entities/devices/drop-off.entity';
import { AnimalSpeciesEntity } from '../entities/items/animal-species.entity';
import { ItemHelp } from '../help/item.help';
import { LibService } from '../lib.service';
import { SelectQuery } from '../queries/select.query';
import { UpdateQuery } from '../queries/update.query';
import { BasicCheck } from './basic-check';
import { DeploymentCheck } from './deployment.check';
import { RoleCheck } from './role.check';

const isTrapId = (id: number) => (id >= 60000 && id <= 69999) || id === 1000002;

export class ItemCheck {
  /** The word that a page has sent must name a kind of item. */
  static target(target: ItemTarget): void {
    BasicCheck.do(ItemHelpGeneric.all().includes(target), ErrorEnum.INVALID_INPUT);
  }

  /** Admits a new item and completes its record in place: the user's role, and an animal's time stamps. */
  static async add(target: ItemTarget, dto: AnyItemDto): Promise<void> {
    const memberTarget = ItemHelpGeneric.toMember(target);
    BasicCheck.do(memberTarget || ItemHelp.isMember(target), ErrorEnum.ADD_DEVICE_EXCEPTION);
    BasicCheck.id(dto?.id);
    dto.role = ItemCheck.makersRole(target);
    if (memberTarget) await RoleCheck.owns(memberTarget, dto.membersIds ?? [], 'READER');
    else await (target === 'animal' ? addAnimal(dto) : ItemCheck.keyId(target, dto.id));
  }

  /** What whoever adds an item may do with it. */
  static makersRole(target: ItemTarget): ShareRole {
    return ItemHelp.isGroup(target) ? 'OWNER' : 'DATA_MANAGER';
  }

  static async keyId(target: ItemTarget, id: number): Promise<void> {
    BasicCheck.do(target !== 'collar' || !isTrapId(id), ErrorEnum.NOT_A_COLLAR);
    BasicCheck.do(target !== 'trap' || isTrapId(id), ErrorEnum.NOT_A_TRAP);
    BasicCheck.do(!(await RoleCheck.isOwn(target, id)), ErrorEnum.ALREADY_REGISTERED);
  }

  /** Whether the user may change the item itself. A group that is shared may hold only members that the user manages. */
  static async canUpdate(target: ItemTarget, { id, membersIds }: AnyItemDto): Promise<boolean> {
    if (!(await RoleCheck.isOwn(target, id, 'DATA_MANAGER'))) {
      return false;
    }
    const memberTarget = ItemHelpGeneric.toMember(target);
    if (!memberTarget || !membersIds) {
      return true;
    }
    const roles = await RoleCheck.owns(memberTarget, membersIds, 'READER');
    return !roles.includes('READER') || ItemHelp.isSoloGroup(target, id);
  }

  /** The one check that writes: it moves the drop-off to the record's collar, and says whether that was a change. */
  static async doAttachDetachDropOff({ id, collarId }: DropOffDto): Promise<boolean> {
    const stored = BasicCheck.found(await SelectQuery.dto.oneById(DropOffEntity, id));
    const wantedId = collarId ?? undefined;
    if (stored.collarId === wantedId) {
      return false;
    }
    RoleCheck.authorized(stored.role, 'DEVICE_MANAGER');
    const collarIds = [stored.collarId, wantedId].filter((candidate) => candidate !== undefined);
    await RoleCheck.owns('collar', collarIds, 'DEVICE_MANAGER');

    const radioFiring = await SelectQuery.parameterData(
      ItemHelp.toItemId('dropOff', id),
      ...IdentifierHardware.radioFiring(),
    );
    const socket = (dropOffId: number | null, data: string | null) =>
      stored.type === 'INTERNAL'
        ? { internalDropOffId: dropOffId, internalDropOffRadioFiringParameterData: data }
        : { externalDropOffId: dropOffId, externalDropOffRadioFiringParameterData: data };
    await LibService.transaction(async () => {
      // The drop-off whose place is taken would go on naming the collar, and detaching it would detach this one.
      const [carrier] = await SelectQuery.lazyById(CollarEntity, wantedId ?? []);
      const displacedId = stored.type === 'INTERNAL' ? carrier?.internalDropOffId : carrier?.externalDropOffId;
      await UpdateQuery.byId(DropOffEntity, { collarId: null }, displacedId ?? []);
      await UpdateQuery.byId(DropOffEntity, { collarId: wantedId ?? null }, id);
      await UpdateQuery.byId(CollarEntity, socket(null, null), stored.collarId ?? []);
      await UpdateQuery.byId(CollarEntity, socket(id, radioFiring ?? null), wantedId ?? []);
    });
    return true;
  }
}

async function addAnimal(animal: AnimalDto): Promise<void> {
  BasicCheck.string(animal.animalSpeciesId);
  animal.creationTimestamp ??= TimeUtil.nowString();
  animal.updateTimestamp ??= animal.creationTimestamp;
  BasicCheck.found(await SelectQuery.oneById(AnimalSpeciesEntity, BasicCheck.found(animal.animalSpeciesId)));
  await DeploymentCheck.addAnimal(animal);
}
