import type { AnimalDto } from './animal';
import type { NewDeploymentDto } from './deployment';
import type { CollarDto, DeviceDto, DeviceItemDto, DropOffDto, TrapDto } from './device';
import type { GroupDto } from './item';

/**
 * An item whose kind travels beside it. Every field but `id` is optional, so it can be passed wherever one kind is
 * expected, and the other way round.
 */
export interface AnyItemDto extends AnimalDto, DeviceItemDto, GroupDto {}

/** An item to add: a device brings its number, an animal or a group is given one. */
export interface NewItemDto extends Omit<AnyItemDto, 'id' | 'deployments'> {
  id?: number | null;
  deployments?: NewDeploymentDto[];
  applyCollarRoles?: boolean;
}

/**
 * What an update changes. Pages send the whole record back as they were given it, and there the rest may lack members that
 * a record of our own making has: the cloud's schedules, fences and last positions are not always complete.
 */
export interface ItemUpdateDto extends Pick<
  AnyItemDto,
  | 'id'
  | 'name'
  | 'description'
  | 'label'
  | 'colorRgbCode'
  | 'animalSpeciesId'
  | 'animalSex'
  | 'dateOfBirth'
  | 'dateOfDeath'
  | 'deathComment'
  | 'collarId'
  | 'membersIds'
> {}

export interface ItemDtoByTarget {
  animal: AnimalDto;
  collar: CollarDto;
  trap: TrapDto;
  dropOff: DropOffDto;
  externalSensor: DeviceDto;
  camera: DeviceDto;
  configurationDevice: DeviceDto;
  dataLogger: DeviceDto;
  kx9Sensor: DeviceDto;
  animalGroup: GroupDto;
  collarGroup: GroupDto;
  trapGroup: GroupDto;
}
