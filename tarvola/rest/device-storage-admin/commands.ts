/*
 * Declares the command and config file calls of the device storage administration. The admin calls
 * take no `userId`, while the customer class needs one to add a command. Reads that need a body,
 * such as the counts, are POST calls too, so the verb does not tell whether a call changes
 * anything.
 */
import { Injectable } from '@angular/core';
import { noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, post } from '../frame/operation';
import { body, optionalQuery, query, textPath } from '../frame/parameters';
import * as dsApi from '../device-storage/ds-api';
import { dsAdminPackage } from './package';

/**
 * The name given to `textPath` matches the `{id}` placeholder in its path.
 */
@Injectable({ providedIn: 'root' })
export class CommandsAdmin extends apiClass(dsAdminPackage, {
  addCommand: post('/commands/admin/add', [body('commandDto')]),
  addRemoteCommand: post('/commands/admin/remote', [body('commandDto')]),
  cancelRemoteCommand: post('/commands/admin/remote/cancel', [body('body')]),
  getCommandCount: post('/commands/admin/count', [body('commandRequestDto')]),
  getCommands: post('/commands/admin', [body('commandRequestDto')]),
  getDeviceCommandDetails: post('/commands/admin/get-device-command-details', [
    query('deviceClassWithOwnIdPool'),
    body('requestBody'),
  ]),
  hideForCustomers: post('/commands/admin/hide-for-customers', [body('requestBody')]),
  ignoreFailedCommandStateWhenCounting: post('/commands/admin/ignoreFailedCommandStateWhenCounting/{id}', [
    textPath('id'),
  ]),
  showForCustomers: post('/commands/admin/show-for-customers', [body('requestBody')]),
  validateRemoteCommand: post('/commands/admin/remote/validate', [body('commandDto')]),
}) {}

/**
 * `userId` is needed to add a command but not to validate one. `get` and `getCount` share the
 * device class parameter, the body and the state filter; pass equal values to both to keep a page
 * and its total in step.
 */
@Injectable({ providedIn: 'root' })
export class CommandsCustomer extends apiClass(dsAdminPackage, {
  add: post('/commands', [query('userId'), body('commandDto')]),
  addRemoteCommand: post('/commands/remote', [query('userId'), body('commandDto')]),
  get: post('/commands/get-commands', [
    query<number>('page'),
    query<number>('count'),
    query<string>('orderBy'),
    query<string>('orderDirection'),
    query('deviceClassWithOwnIdPool'),
    body('requestBody'),
    optionalQuery<readonly string[]>('commandStateFilter'),
  ]),
  getById: get('/commands/{id}', [textPath('id')]),
  getCount: post('/commands/get-commands-count', [
    query('deviceClassWithOwnIdPool'),
    body('requestBody'),
    optionalQuery<readonly string[]>('commandStateFilter'),
  ]),
  validateRemoteCommand: post('/commands/remote/validate', [body('commandDto')]),
}) {}

/**
 * The spread comes first, so an entry written after it replaces one of the same name from
 * `ds-api`.
 */
@Injectable({ providedIn: 'root' })
export class ConfigFiles extends apiClass(dsAdminPackage, {
  ...dsApi.ConfigFiles.operations,
  uploadConfigFiles: post(
    '/config-files/upload-config-files',
    [query('orderItemConfigurationId'), body('configFile')],
    noAccept,
  ),
}) {}
