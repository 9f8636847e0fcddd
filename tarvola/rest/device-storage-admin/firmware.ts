import { Injectable } from '@angular/core';
import { file, noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, formFile, optionalQuery, query, textPath } from '../frame/parameters';
import * as dsApi from '../device-storage/ds-api';
import { dsAdminPackage } from './package';

@Injectable({ providedIn: 'root' })
export class BootloaderVersions extends apiClass(dsAdminPackage, {
  ...dsApi.BootloaderVersions.operations,
  _delete: del('/bootloader-versions/{id}', [textPath('id')]),
  add: post('/bootloader-versions', [body('bootloaderVersionDto')]),
  edit: put('/bootloader-versions/{id}', [textPath('id'), body('bootloaderVersionDto')]),
  getAll: get('/bootloader-versions'),
  getByIds: post('/bootloader-versions/get-by-ids', [body('requestBody')]),
}) {}

@Injectable({ providedIn: 'root' })
export class FirmwareClasses extends apiClass(dsAdminPackage, {
  ...dsApi.FirmwareClasses.operations,
  _delete: del('/firmware-classes/{id}', [textPath('id')]),
  add: post('/firmware-classes', [body('firmwareClassDto')]),
  edit: put('/firmware-classes', [body('firmwareClassEditDto')]),
  getByDeviceTypeAndPcbType: get('/firmware-classes/get-by-device-type-and-pcb-type', [
    query<string>('deviceTypeId'),
    optionalQuery<string>('pcbTypeId'),
  ]),
  getCurrentCustomerReleasedFirmwareVersionForFirmwareClass: get(
    '/firmware-classes/{id}/current-customer-released-firmware',
    [textPath('id')],
  ),
}) {}

@Injectable({ providedIn: 'root' })
export class FirmwareVersions extends apiClass(dsAdminPackage, {
  ...dsApi.FirmwareVersions.operations,
  _delete: del('/firmware-versions/{id}', [textPath('id')]),
  add: post('/firmware-versions', [body('firmwareVersionDto')]),
  edit: put('/firmware-versions/{id}', [textPath('id'), body('firmwareVersionDto')]),
  getAll: get('/firmware-versions'),
  getBinary: get('/firmware-versions/{firmwareVersionId}/download-binary', [textPath('firmwareVersionId')], file()),
  getBinaryMetadata: post('/firmware-versions/binary-metadata', [formFile('file')]),
  getByIds: post('/firmware-versions/get-by-ids', [body('requestBody')]),
  getWithFilters: get('/firmware-versions/get-with-filters', [optionalQuery<string>('firmwareClassId')]),
  uploadBinary: post(
    '/firmware-versions/{firmwareVersionId}/upload-binary',
    [textPath('firmwareVersionId'), formFile('file')],
    noAccept,
  ),
}) {}
