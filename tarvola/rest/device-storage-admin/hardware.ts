import { Injectable } from '@angular/core';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, textPath } from '../frame/parameters';
import * as dsApi from '../device-storage/ds-api';
import { dsAdminPackage } from './package';

@Injectable({ providedIn: 'root' })
export class Batteries extends apiClass(dsAdminPackage, {
  addBattery: post('/battery', [body('batteryAddDto')]),
  editBattery: put('/battery', [body('batteryDto')]),
  getBatteriesByIds: post('/battery/get-by-ids', [body('requestBody')]),
  getBattery: get('/battery/{id}', [textPath('id')]),
}) {}

@Injectable({ providedIn: 'root' })
export class BatteryTypes extends apiClass(dsAdminPackage, {
  addBatteryType: post('/battery-types', [body('batteryTypeInputDto')]),
  deleteBatteryType: del('/battery-types/{id}', [textPath('id')]),
  editBatteryType: put('/battery-types/{id}', [textPath('id'), body('batteryTypeInputDto')]),
  getBatteryTypes: get('/battery-types'),
  getBatteryTypesByOrderItemConfigurations: post('/battery-types/get-battery-types-by-order-item-configurations', [
    body('orderWithOrderItemConfigurationId'),
  ]),
}) {}

@Injectable({ providedIn: 'root' })
export class HousingTypes extends apiClass(dsAdminPackage, {
  addHousingType: post('/housing-types', [body('housingTypeInputDto')]),
  deleteHousingType: del('/housing-types/{id}', [textPath('id')]),
  editHousingType: put('/housing-types/{id}', [textPath('id'), body('housingTypeInputDto')]),
  getHousingTypes: get('/housing-types'),
}) {}

@Injectable({ providedIn: 'root' })
export class PCBTypes extends apiClass(dsAdminPackage, {
  ...dsApi.PCBTypes.operations,
  add: post('/pcb-types', [body('pcbTypeAddDto')]),
  deletePcbType: del('/pcb-types/{id}', [textPath('id')]),
  editPcbType: put('/pcb-types/{id}', [textPath('id'), body('pcbTypeEditDto')]),
}) {}
