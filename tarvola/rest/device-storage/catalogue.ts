import { Injectable } from '@angular/core';
import type { DeviceClassDto, DeviceTypeDto, PcbTypeDto } from '#common/records/catalogue/device-type';
import type { AnimalSpeciesDto } from '#common/records/items/animal';
import { list } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, post } from '../frame/operation';
import { flag, idsBody, optionalQuery } from '../frame/parameters';
import { dsPackage } from './package';

@Injectable({ providedIn: 'root' })
export class AllDevices extends apiClass(dsPackage, {
  getDevicesByRmaIds: post('/devices/get-by-rma-ids', [idsBody<string>()]),
}) {}

@Injectable({ providedIn: 'root' })
export class AnimalSpeciesCustomers extends apiClass(dsPackage, {
  get: get('/animal-species-customers', [flag('includeIcons')], list<AnimalSpeciesDto>()),
}) {}

@Injectable({ providedIn: 'root' })
export class DeviceClasses extends apiClass(dsPackage, {
  getDeviceClasses: get('/device-classes', [], list<DeviceClassDto>()),
}) {}

@Injectable({ providedIn: 'root' })
export class DeviceTypesCustomer extends apiClass(dsPackage, {
  getDeviceTypes: get('/device-types', [], list<DeviceTypeDto>()),
}) {}

@Injectable({ providedIn: 'root' })
export class PCBTypes extends apiClass(dsPackage, {
  get: get('/pcb-types', [optionalQuery<string>('deviceTypeId')], list<PcbTypeDto>()),
  getByIds: post('/pcb-types/get-by-ids', [idsBody<string>()], list<PcbTypeDto>()),
}) {}
