/*
 * Defines one API class for each of the nine kinds of item, mostly by calling the shared table
 * builders with a base path and a record type. Animals, collars and traps also spread in the group
 * operations and declare how an item is added. The other six take the item operations as they are.
 * Where a class needs its own version of a shared operation, it has to come after the spread, or
 * the shared one wins.
 */
import { Injectable } from '@angular/core';
import type { AnimalDto } from '#common/records/items/animal';
import type { NewItemDto } from '#common/records/items/any-item';
import type { CollarDto, DeviceDto, DropOffDto, TrapDto } from '#common/records/items/device';
import { json, made, one } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, post } from '../frame/operation';
import { body, flag, int64Path } from '../frame/parameters';
import { groupOperations, itemOperations } from './item-operations';
import { userPackage } from './package';

/**
 * The getObject below replaces the one from itemOperations because it is written later in the same
 * object. Moving it above the spread would bring the plain json answer back.
 */
@Injectable({ providedIn: 'root' })
export class Animals extends apiClass(userPackage, {
  ...itemOperations<AnimalDto>('/animals', { edit: 'animalDto', permissionRequests: 'animalDto' }),
  ...groupOperations('/animals'),
  // The pages add what they know already, where a request that is gone would stay.
  getObject: get('/animals/{id}', [int64Path('id')], one<AnimalDto>('requestedShares')),
  addObject: post('/animals', [body<NewItemDto>('animalDto'), flag('applyCollarRoles')], made<AnimalDto>()),
  getCurrentCollarByAnimalId: get('/animals/{animalId}/current-collar', [int64Path('animalId')], json<CollarDto>()),
}) {}

/**
 * Editing names its body collarDto, while adding and requesting permission both use
 * registerCollarDto.
 */
@Injectable({ providedIn: 'root' })
export class Collars extends apiClass(userPackage, {
  ...itemOperations<CollarDto>('/collars', { edit: 'collarDto', permissionRequests: 'registerCollarDto' }),
  ...groupOperations('/collars'),
  addObject: post('/collars', [body<NewItemDto>('registerCollarDto')], made<CollarDto>()),
}) {}

/**
 * No edit name is given, so the body of editObject keeps the default name shareableDto.
 */
@Injectable({ providedIn: 'root' })
export class Traps extends apiClass(userPackage, {
  ...itemOperations<TrapDto>('/traps', { permissionRequests: 'registerTrapDto' }),
  ...groupOperations('/traps'),
  addObject: post('/traps', [body<NewItemDto>('registerTrapDto')], made<TrapDto>()),
}) {}

/**
 * With no names given, the edit body and the permission request body are both called shareableDto.
 * There is no addObject and there are no groups here.
 */
@Injectable({ providedIn: 'root' })
export class Cameras extends apiClass(userPackage, itemOperations<DeviceDto>('/cameras')) {}

/**
 * Differs from Cameras in its base path only; data loggers, external sensors and KX9 sensors
 * follow the same pattern.
 */
@Injectable({ providedIn: 'root' })
export class ConfigurationDevices extends apiClass(userPackage, itemOperations<DeviceDto>('/configuration-devices')) {}

@Injectable({ providedIn: 'root' })
export class DataLoggers extends apiClass(userPackage, itemOperations<DeviceDto>('/data-loggers')) {}

/**
 * Has a record type of its own, DropOffDto, where the other kinds without groups use DeviceDto.
 */
@Injectable({ providedIn: 'root' })
export class DropOffs extends apiClass(userPackage, itemOperations<DropOffDto>('/drop-offs')) {}

@Injectable({ providedIn: 'root' })
export class ExternalSensors extends apiClass(userPackage, itemOperations<DeviceDto>('/external-sensors')) {}

@Injectable({ providedIn: 'root' })
export class KX9Sensors extends apiClass(userPackage, itemOperations<DeviceDto>('/kx9-sensors')) {}
