import { Injectable } from '@angular/core';
import { devicesByKind } from '../frame/devices-by-kind';
import { holderOf } from '../frame/holder';
import { CommandsAdmin, CommandsCustomer, ConfigFiles } from './commands';
import {
  AllDevices,
  CheckIridiumDeviceStatus,
  InitialDeviceRelation,
  LongRangeDevices,
  RefurbSplit,
} from './device-queries';
import {
  DeviceClasses,
  DeviceCommandTypes,
  DeviceFeatures,
  DeviceTypesAdmin,
  DeviceTypesCustomer,
} from './device-types';
import {
  Cameras,
  Collars,
  ConfigurationDevices,
  DataLoggers,
  DropOffs,
  ExternalSensors,
  KX9Sensors,
  Traps,
} from './devices';
import { BootloaderVersions, FirmwareClasses, FirmwareVersions } from './firmware';
import { Batteries, BatteryTypes, HousingTypes, PCBTypes } from './hardware';
import {
  ParameterListVersion,
  ParametersAdmin,
  ParametersCategories,
  ParametersCustomer,
  Subsystems,
} from './parameters';
import { ScheduleTemplatesAdmin, ScheduleTemplatesCustomer, ScheduleTypes, Schedules } from './schedules';
import { AnimalSpecies, AnimalSpeciesCustomers } from './species';

const apiClasses = {
  AllDevices,
  AnimalSpecies,
  AnimalSpeciesCustomers,
  Batteries,
  BatteryTypes,
  BootloaderVersions,
  Cameras,
  CheckIridiumDeviceStatus,
  Collars,
  CommandsAdmin,
  CommandsCustomer,
  ConfigFiles,
  ConfigurationDevices,
  DataLoggers,
  DeviceClasses,
  DeviceCommandTypes,
  DeviceFeatures,
  DeviceTypesAdmin,
  DeviceTypesCustomer,
  DropOffs,
  ExternalSensors,
  FirmwareClasses,
  FirmwareVersions,
  HousingTypes,
  InitialDeviceRelation,
  KX9Sensors,
  LongRangeDevices,
  PCBTypes,
  ParameterListVersion,
  ParametersAdmin,
  ParametersCategories,
  ParametersCustomer,
  RefurbSplit,
  ScheduleTemplatesAdmin,
  ScheduleTemplatesCustomer,
  ScheduleTypes,
  Schedules,
  Subsystems,
  Traps,
};

/** The device classes by item kind. */
@Injectable({ providedIn: 'root' })
export class Items extends holderOf(devicesByKind(apiClasses)) {}

@Injectable({ providedIn: 'root' })
export class All extends holderOf({ ...apiClasses, Items }) {}
