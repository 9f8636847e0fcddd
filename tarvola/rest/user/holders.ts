/*
 * Gathers the API classes of the user package into injectable holders. One map feeds both: Items
 * picks device classes from it by kind and adds the animals, and All offers the whole map together
 * with Items.
 */
import { Injectable } from '@angular/core';
import { devicesByKind } from '../frame/devices-by-kind';
import { holderOf } from '../frame/holder';
import { APIKeys, AccountAndPreferences, JSONLogs, ReportIssues, StoredFilters } from './account';
import { Deployments } from './deployments';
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
import { ESRIIdentity, VirtualFence } from './maps';

/**
 * A class missing from this map is missing from All as well, and devicesByKind has no way to find
 * it.
 */
export const apiClasses = {
  APIKeys,
  AccountAndPreferences,
  Animals,
  Cameras,
  Collars,
  ConfigurationDevices,
  DataLoggers,
  Deployments,
  DropOffs,
  ESRIIdentity,
  ExternalSensors,
  JSONLogs,
  ReportIssues,
  StoredFilters,
  KX9Sensors,
  Traps,
  VirtualFence,
};

/** The classes by item kind. A group is served by the class of its members. */
@Injectable({ providedIn: 'root' })
export class Items extends holderOf({ ...devicesByKind(apiClasses), animal: Animals }) {}

/**
 * Has to stand below Items, because the extends clause runs when the module loads and reads that
 * class at once.
 */
@Injectable({ providedIn: 'root' })
export class All extends holderOf({ ...apiClasses, Items }) {}
