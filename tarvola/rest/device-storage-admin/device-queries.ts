/*
 * Declares lookups and maintenance calls that are not tied to one device class. Every class hands
 * its table of operations to `apiClass` with the same package; `AllDevices` starts from the table
 * of its counterpart in `ds-api`, and an entry of the same name written here would win. The verb
 * is no guide to the effect: the recalculation of device properties is a GET, while
 * `getDevicesByDeviceIds` is a POST because it carries a body. Two long-range lookups name
 * 'text/plain' as the form of their answer.
 */
import { Injectable } from '@angular/core';
import { noAccept, text } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, post } from '../frame/operation';
import { body, flag, int32Path, optionalQuery, query } from '../frame/parameters';
import * as dsApi from '../device-storage/ds-api';
import { dsAdminPackage } from './package';

/** Lookups across all device classes. */
@Injectable({ providedIn: 'root' })
export class AllDevices extends apiClass(dsAdminPackage, {
  ...dsApi.AllDevices.operations,
  getAllCustomerContacts: get('/devices/customer-contacts'),
  getAllFailureReasons: get('/devices/failure-reasons'),
  getBatchMembers: get('/devices/batch-members', [query('orderItemConfigurationId')]),
  getDevicesByDeviceIds: post('/devices/get-by-device-ids', [body('requestBody')]),
  getDevicesByOrderItemConfigurationId: get('/devices', [query('orderItemConfigurationId')]),
  getDevicesByPaymentAccountHistory: get('/devices/get-payment-timeline', [query('paymentAccountId')]),
  recalculateDeviceProperties: get('/devices/recalculate-device-properties', [], noAccept),
}) {}

/** Both operations start work on the service. */
@Injectable({ providedIn: 'root' })
export class CheckIridiumDeviceStatus extends apiClass(dsAdminPackage, {
  checkAllActiveDevices: get('/check-iridium-device-status'),
  doActivationCheck: post('/check-iridium-device-status/do-activation-check', [body('requestBody')], noAccept),
}) {}

/**
 * `migration` takes no parameters; the empty list is there so that `noAccept` can follow as the
 * third argument. Being a GET does not make it a mere read.
 */
@Injectable({ providedIn: 'root' })
export class InitialDeviceRelation extends apiClass(dsAdminPackage, {
  migration: get('/initial-device-relation', [], noAccept),
}) {}

/** Devices that report over a satellite or cellular link. */
@Injectable({ providedIn: 'root' })
export class LongRangeDevices extends apiClass(dsAdminPackage, {
  checkDataPlanChange: get(
    '/devices/longrange/check-data-plan-change',
    [optionalQuery('oldDataPlan'), optionalQuery('newDataPlan')],
    noAccept,
  ),
  getActiveAirtimeDevicesForTimeRange: post('/devices/longrange/airtime-devices', [
    query('rangeStart'),
    query('rangeEnd'),
    query('comType'),
    body('airtimeDeviceRequestDto'),
    optionalQuery('comProvider'),
  ]),
  getFeatureAvailableByLongRangeDeviceId: get('/devices/longrange/is-feature-available', [
    query('deviceId'),
    query('feature'),
  ]),
  getFeaturesByLongRangeDeviceId: get('/devices/longrange/available-features', [query('deviceId')]),
  getLongRangeDeviceById: get('/devices/longrange/id/{id}', [int32Path('id')]),
  getLongRangeDeviceIdByComId: get('/devices/longrange/get-id-by-com-id', [query('comId')], text('text/plain')),
  getLongRangeDeviceKey: get('/devices/longrange/{id}/key', [int32Path('id')], text('text/plain')),
  longRangeDeviceExists: get('/devices/longrange/exists-by-id/{id}', [int32Path('id')]),
}) {}

/**
 * `dryRun` is the only parameter and there is no body, so a call cannot name the devices to be
 * split.
 */
@Injectable({ providedIn: 'root' })
export class RefurbSplit extends apiClass(dsAdminPackage, {
  split: post('/devices/refurb-split', [flag('dryRun')]),
}) {}
