/*
 * Declares the operations that pass device data on to ArcGIS and Movebank and that manage
 * notifications. ESRI and Movebank each cover one project or account of the user, so their paths
 * carry no id for it. Notifications handles addresses and rules, where a rule is deleted by its
 * own id and looked up by device. The three classes share webPackage but no parameters or answers.
 */
import { Injectable } from '@angular/core';
import type { EsriProjectDto, MovebankAccountDto } from '#common/records/account/forwarding';
import type {
  NewNotificationAddressDto,
  NewNotificationRuleDto,
  NotificationAddressDto,
  NotificationRuleDto,
} from '#common/records/account/notification';
import { json, list, made, noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, patch, post, put } from '../frame/operation';
import { body, idsBody, int32Path, int64Path, query } from '../frame/parameters';
import { webPackage } from './package';

/**
 * Every ESRI operation except deleteEsriProject answers with the project, so a caller can take the
 * new state from the result of a change.
 */
const project = json<EsriProjectDto>();

/** Forwarding of device data to the user's ArcGIS project. */
@Injectable({ providedIn: 'root' })
export class ESRI extends apiClass(webPackage, {
  getEsriProject: get('/esri', [], project),
  addEsriProject: post('/esri', [query<string>('url')], project),
  changeEsriProjectUrl: put('/esri/change-url', [query<string>('url')], project),
  deleteEsriProject: del('/esri', [], noAccept),
  addDeviceToEsriProject: put('/esri/add-device', [query<number>('deviceId')], project),
  deleteDeviceFromEsriProject: del('/esri/delete-device', [query<number>('deviceId')], project),
}) {}

/**
 * Used for adding and for patching. Because it is Partial, the compiler accepts a new account with
 * fields missing.
 */
const accountBody = body<Partial<MovebankAccountDto>>('movebankAccountDto');
/**
 * Reading, adding and updating all give back the account in this form.
 */
const account = json<MovebankAccountDto>();

/**
 * Three operations share the forwarding-devices path and differ by verb. Removing devices is a
 * DELETE that carries the ids in its body, so switching it to another verb or moving the ids would
 * change the request. uploadAllDataForDevices is a call of its own and is not part of activating
 * the forwarding.
 */
@Injectable({ providedIn: 'root' })
export class Movebank extends apiClass(webPackage, {
  getAccount: get('/rest/movebank/account', [], account),
  addAccount: post('/rest/movebank/account', [accountBody], account),
  updateAccount: patch('/rest/movebank/account', [accountBody], account),
  deleteAccount: del('/rest/movebank/account'),
  getForwardingDevicesFromAccount: get('/rest/movebank/account/forwarding-devices'),
  activateForwardingForDevices: post('/rest/movebank/account/forwarding-devices', [idsBody()]),
  removeForwardingFromDevices: del('/rest/movebank/account/forwarding-devices', [idsBody()]),
  uploadAllDataForDevices: post('/rest/movebank/dataupload/data', [idsBody()], noAccept),
}) {}

/**
 * The numbers in the two paths are different things: deleteRule takes a rule's id as int64,
 * getRulesByDeviceId a device's id as int32. The lookup for several devices is a POST, since the
 * ids go in the body, and it is the one of the two lookups that declares a typed list.
 */
@Injectable({ providedIn: 'root' })
export class Notifications extends apiClass(webPackage, {
  addAddress: post(
    '/rest/notifications/addresses',
    [body<NewNotificationAddressDto>('notificationAddressDto')],
    made<NotificationAddressDto>(),
  ),
  addRule: post(
    '/rest/notifications/rules',
    [body<NewNotificationRuleDto>('notificationRuleDto')],
    made<NotificationRuleDto>(),
  ),
  deleteRule: del('/rest/notifications/rules/{id}', [int64Path('id')]),
  deleteMultipleRules: post('/rest/notifications/rules/delete-multiple', [idsBody()]),
  getRulesByDeviceId: get('/rest/notifications/rules/device/{deviceId}', [int32Path('deviceId')]),
  getRulesByDeviceIds: post('/rest/notifications/rules/get-by-devices', [idsBody()], list<NotificationRuleDto>()),
}) {}
