/*
 * Ties each event type to its row class and to the names that the cloud and the devices use for
 * it. Code that handles events by type can look both up here instead of branching. Both tables are
 * checked against `EventType`, so a new type does not compile until it has an entry in each.
 */
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { EventType } from '#common/records/enumerations/event';
import { ActivityEntity } from './activity.entity';
import { CollarLogEntity } from './collar-log.entity';
import { MortalityEntity } from './mortality.entity';
import { MortalityImplantEntity } from './mortality-implant.entity';
import { PositionEntity } from './position.entity';
import { ProximityEntity } from './proximity.entity';
import { SeparationEntity } from './separation.entity';
import { TrapEventEntity } from './trap-event.entity';
import { VaginalImplantEntity } from './vaginal-implant.entity';
import { VirtualFenceEntity } from './virtual-fence.entity';

/**
 * With `satisfies` every entry keeps its own class type, which a plain annotation would widen to
 * unknown; `EventClass` below is derived from those types.
 */
export const EVENT_CLASSES = {
  Activity: ActivityEntity,
  CollarLog: CollarLogEntity,
  Mortality: MortalityEntity,
  MortalityImplant: MortalityImplantEntity,
  Position: PositionEntity,
  Proximity: ProximityEntity,
  Separation: SeparationEntity,
  Trap: TrapEventEntity,
  VaginalImplant: VaginalImplantEntity,
  VirtualFence: VirtualFenceEntity,
} satisfies Record<EventType, unknown>;

export type EventClass = (typeof EVENT_CLASSES)[EventType];

interface EventWords {
  /** The kind's word in the cloud's query paths. */
  path: string;
  /** The field under which the cloud's upload takes a list of the kind. */
  uploadKey: string;
  /** The data of a device whose reads fill the table. */
  deviceData?: DeviceDataType;
}

/**
 * The words follow no rule that could be computed from the type: Position has 'gps' and
 * 'gpsPositions', Trap has 'trapEvents'. Trap and VirtualFence name no device data, so whoever
 * reads `deviceData` must allow for undefined.
 */
export const EVENT_WORDS: Record<EventType, EventWords> = {
  Activity: { path: 'act', uploadKey: 'activities', deviceData: 'ACTIVITY' },
  CollarLog: { path: 'clg', uploadKey: 'collarLogs', deviceData: 'COLLAR_LOGS' },
  Mortality: { path: 'mor', uploadKey: 'mortalities', deviceData: 'MORTALITY' },
  MortalityImplant: { path: 'mit', uploadKey: 'mortalityImplants', deviceData: 'MORTALITY_IMPLANT' },
  Position: { path: 'gps', uploadKey: 'gpsPositions', deviceData: 'POSITION' },
  Proximity: { path: 'prx', uploadKey: 'proximities', deviceData: 'PROXIMITY' },
  Separation: { path: 'sep', uploadKey: 'separations', deviceData: 'SEPARATION' },
  Trap: { path: 'trap', uploadKey: 'trapEvents' },
  VaginalImplant: { path: 'vit', uploadKey: 'vaginalImplants', deviceData: 'VAGINAL_IMPLANT' },
  VirtualFence: { path: 'vfe', uploadKey: 'virtualFences' },
};
