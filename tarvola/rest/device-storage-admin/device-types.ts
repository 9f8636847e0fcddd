import { Injectable } from '@angular/core';
import { noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, optionalQuery, textPath } from '../frame/parameters';
import * as dsApi from '../device-storage/ds-api';
import { dsAdminPackage } from './package';

@Injectable({ providedIn: 'root' })
export class DeviceClasses extends apiClass(dsAdminPackage, {
  ...dsApi.DeviceClasses.operations,
  addDeviceClass: post('/device-classes', [body('deviceClassDto')]),
  editDeviceClass: put('/device-classes/{deviceClassId}', [textPath('deviceClassId'), body('deviceClassDto')]),
}) {}

@Injectable({ providedIn: 'root' })
export class DeviceCommandTypes extends apiClass(dsAdminPackage, {
  getDeviceCommandTypes: get('/device-command-types'),
}) {}

@Injectable({ providedIn: 'root' })
export class DeviceFeatures extends apiClass(dsAdminPackage, {
  getDeviceFeatures: get('/device-features'),
}) {}

@Injectable({ providedIn: 'root' })
export class DeviceTypesAdmin extends apiClass(dsAdminPackage, {
  addDeviceType: post('/device-types/admin', [body('deviceTypeAddDto')]),
  addParameterConfig: post(
    '/device-types/admin/{deviceTypeId}/parameter-configs',
    [textPath('deviceTypeId'), body('deviceTypeParameterConfig')],
    noAccept,
  ),
  deleteDeviceType: del('/device-types/admin/{id}', [textPath('id')]),
  deleteParameterConfig: del(
    '/device-types/admin/{deviceTypeId}/parameter-configs/{parameterId}',
    [textPath('deviceTypeId'), textPath('parameterId')],
    noAccept,
  ),
  editDeviceType: put('/device-types/admin/{id}', [textPath('id'), body('deviceTypeEditDto')]),
  editParameterConfig: put(
    '/device-types/admin/{deviceTypeId}/parameter-configs/{parameterId}',
    [textPath('deviceTypeId'), textPath('parameterId'), body('deviceTypeParameterConfig')],
    noAccept,
  ),
  getDeviceTypes: get('/device-types/admin', [optionalQuery<readonly string[]>('articles')]),
  recalculateParsedValuesInParameterConfigs: get(
    '/device-types/admin/parameter-configs/recalculate-parsed-values',
    [],
    noAccept,
  ),
}) {}

@Injectable({ providedIn: 'root' })
export class DeviceTypesCustomer extends apiClass(dsAdminPackage, dsApi.DeviceTypesCustomer.operations) {}
