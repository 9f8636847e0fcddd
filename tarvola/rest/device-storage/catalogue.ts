import { Injectable } from '@angular/core';
import type { DeviceClassDto, DeviceTypeDto, PcbTypeDto } from '#common/records/catalogue/device-type';
import type { AnimalSpeciesDto } from '#common/records/items/animal';
import { json } from '../frame/answers';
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
  get: get('/animal-species-customers', [flag('includeIcons')], json<AnimalSpeciesDto[]>()),
}) {}

@Injectable({ providedIn: 'root' })
export class DeviceClasses extends apiClass(dsPackage, {
  getDeviceClasses: get('/device-classes', [], json<DeviceClassDto[]>()),
}) {}

@Injectable({ providedIn: 'root' })
export class DeviceTypesCustomer extends apiClass(dsPackage, {
  getDeviceTypes: get('/device-types', [], json<DeviceTypeDto[]>()),
}) {}

@Injectable({ providedIn: 'root' })
export class PCBTypes extends apiClass(dsPackage, {
  get: get('/pcb-types', [optionalQuery<string>('deviceTypeId')], json<PcbTypeDto[]>()),
  getByIds: post('/pcb-types/get-by-ids', [idsBody<string>()], json<PcbTypeDto[]>()),
}) {}
