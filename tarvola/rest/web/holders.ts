/*
 * Gathers the API classes of the web package into holders that can be injected from the root, each
 * built by `holderOf` from a map of names to classes. The table `apiClasses` feeds both the item
 * holder and the holder of everything, while the event holder has its own map, keyed by event type
 * and not by class name.
 */
import { Injectable } from '@angular/core';
import { devicesByKind } from '../frame/devices-by-kind';
import { holderOf } from '../frame/holder';
import { PaymentInformation, Users } from './account';
import { Commands, ScheduleTemplates } from './commands';
import {
  Activities,
  CollarLogs,
  GPSPositions,
  Mortalities,
  MortalityImplants,
  Proximities,
  Separations,
  TrapEvents,
  VaginalImplants,
  VirtualFenceEvents,
} from './events';
import { ESRI, Movebank, Notifications } from './forwarding';
import {
  Animals,
  Cameras,
  Collars,
  ConfigurationDevices,
  DataLoggers,
  DropOffs,
  ExternalSensors,
  KX9Sensors,
  Traps,
} from './items';
import { OldAnimals, OldCollars, OldDeployments } from './legacy';
import { MarkerIcon } from './marker-icon';

/**
 * The shorthand makes each class name its key, and `All` spreads these keys, so renaming a class
 * renames its entry there. `Items` adds `animal` after its spread, so that entry would win over an
 * equal key.
 */
export const apiClasses = {
  Activities,
  Animals,
  Cameras,
  CollarLogs,
  Collars,
  Commands,
  ConfigurationDevices,
  DataLoggers,
  DropOffs,
  ESRI,
  ExternalSensors,
  GPSPositions,
  MarkerIcon,
  Mortalities,
  MortalityImplants,
  Movebank,
  Notifications,
  OldAnimals,
  OldCollars,
  OldDeployments,
  PaymentInformation,
  Proximities,
  ScheduleTemplates,
  Separations,
  KX9Sensors,
  TrapEvents,
  Traps,
  Users,
  VaginalImplants,
  VirtualFenceEvents,
};

/** The classes by item kind. */
@Injectable({ providedIn: 'root' })
export class Items extends holderOf({ ...devicesByKind(apiClasses), animal: Animals }) {}

/** The query classes by event type. */
@Injectable({ providedIn: 'root' })
export class Events extends holderOf({
  Mortality: Mortalities,
  MortalityImplant: MortalityImplants,
  Proximity: Proximities,
  Separation: Separations,
  Trap: TrapEvents,
  VaginalImplant: VaginalImplants,
  VirtualFence: VirtualFenceEvents,
  Activity: Activities,
  CollarLog: CollarLogs,
  Position: GPSPositions,
}) {}

/**
 * `Items` and `Events` must stand above, because the map is evaluated while the module loads and a
 * class cannot be read before its declaration.
 */
@Injectable({ providedIn: 'root' })
export class All extends holderOf({ ...apiClasses, Items, Events }) {}
