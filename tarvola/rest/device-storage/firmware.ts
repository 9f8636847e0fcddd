import { Injectable } from '@angular/core';
import type { BootloaderVersionDto, FirmwareClassDto, FirmwareVersionDto } from '#common/records/catalogue/firmware';
import { file, json, list } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, post } from '../frame/operation';
import { idsBody, query, textPath } from '../frame/parameters';
import { dsPackage } from './package';

@Injectable({ providedIn: 'root' })
export class BootloaderVersions extends apiClass(dsPackage, {
  customerGetAll: get('/bootloader-versions/customer', [], list<BootloaderVersionDto>()),
  customerGetByIds: post('/bootloader-versions/customer/get-by-ids', [idsBody<string>()], list<BootloaderVersionDto>()),
}) {}

@Injectable({ providedIn: 'root' })
export class FirmwareClasses extends apiClass(dsPackage, {
  getAll: get('/firmware-classes', [], list<FirmwareClassDto>()),
  getById: get('/firmware-classes/{id}', [textPath('id')], json<FirmwareClassDto>()),
  getByIdentifiers: get(
    '/firmware-classes/get-by-identifiers',
    [query('firmwareClass'), query('firmwareClassVersion')],
    json<FirmwareClassDto>(),
  ),
}) {}

@Injectable({ providedIn: 'root' })
export class FirmwareVersions extends apiClass(dsPackage, {
  customerGetAll: get('/firmware-versions/customer', [], list<FirmwareVersionDto>()),
  customerGetBinary: get(
    '/firmware-versions/{firmwareVersionId}/customer/download-binary',
    [textPath('firmwareVersionId')],
    file(),
  ),
  customerGetByIds: post('/firmware-versions/customer/get-by-ids', [idsBody<string>()], list<FirmwareVersionDto>()),
}) {}
