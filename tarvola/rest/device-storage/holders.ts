import { Injectable } from '@angular/core';
import { holderOf } from '../frame/holder';
import { AllDevices, AnimalSpeciesCustomers, DeviceClasses, DeviceTypesCustomer, PCBTypes } from './catalogue';
import { ConfigFiles, Schedules } from './conversions';
import { BootloaderVersions, FirmwareClasses, FirmwareVersions } from './firmware';
import { ParameterListVersion, ParametersCategories, ParametersCustomer, Subsystems } from './parameters';

export const apiClasses = {
  AllDevices,
  AnimalSpeciesCustomers,
  BootloaderVersions,
  ConfigFiles,
  DeviceClasses,
  DeviceTypesCustomer,
  FirmwareClasses,
  FirmwareVersions,
  PCBTypes,
  ParameterListVersion,
  ParametersCategories,
  ParametersCustomer,
  Schedules,
  Subsystems,
};

@Injectable({ providedIn: 'root' })
export class All extends holderOf(apiClasses) {}
