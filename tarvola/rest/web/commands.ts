/*
 * Declares the operations for device commands and for schedule templates. Commands are listed page
 * by page and counted through the same selection of devices and states, so a count can go with a
 * list. A remote command can be validated with the same body that later adds it. Templates are
 * handled separately, by a plain set of read, add, edit and delete.
 */
import { Injectable } from '@angular/core';
import type { DeviceClassWithOwnIdPool } from '#common/records/enumerations/catalogue';
import type { CommandState } from '#common/records/enumerations/command';
import type {
  CustomerCommandDto,
  CustomerNewRemoteCommandDto,
  OfflineCommandDto,
} from '#common/records/schedules/command';
import type { NewScheduleTemplateDto, ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import { json, list, made, noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, idsBody, optionalQuery, query, textPath } from '../frame/parameters';
import { webPackage } from './package';

/**
 * Shared by getCommands and getCommandsCount, so that both filter alike; a filter added to just
 * one of them would let the total drift from the pages. The const assertion keeps the tuple's
 * order and types when it is spread.
 */
const selection = [
  query<DeviceClassWithOwnIdPool>('deviceClassWithOwnIdPool'),
  idsBody(),
  optionalQuery<readonly CommandState[]>('commandStateFilter'),
] as const;
/**
 * One body for adding and validating, so what was validated can be sent on unchanged.
 */
const newCommand = body<CustomerNewRemoteCommandDto>('customerNewRemoteCommandDto');

/**
 * getCommands takes seven arguments, four for paging and sorting and then the three of the
 * selection. Page and count are both numbers and the two order arguments both strings, so a swap
 * within a pair compiles.
 */
@Injectable({ providedIn: 'root' })
export class Commands extends apiClass(webPackage, {
  getCommands: post(
    '/commands',
    [
      query<number>('page'),
      query<number>('count'),
      query<string>('orderBy'),
      query<string>('orderDirection'),
      ...selection,
    ],
    list<CustomerCommandDto>(),
  ),
  getCommandsCount: post('/commands/count', selection, json<number>()),
  addRemoteCommand: post('/commands/remote', [newCommand], made<CustomerCommandDto>()),
  validateRemoteCommand: post('/commands/remote/validate', [newCommand]),
  /** The body is the command's id. */
  cancelRemoteCommand: post('/commands/remote/cancel', [body<number>('body')]),
  addOfflineCommand: post('/commands/offline', [body<OfflineCommandDto>('customerCommandDto')]),
}) {}

/**
 * Editing has no id in its path, so the template to change is known from the body alone. Deleting
 * does put the id in the path, as text.
 */
@Injectable({ providedIn: 'root' })
export class ScheduleTemplates extends apiClass(webPackage, {
  getScheduleTemplates: get('/schedule-templates', [], list<ScheduleTemplateDto>()),
  addScheduleTemplate: post(
    '/schedule-templates',
    [body<NewScheduleTemplateDto>('addScheduleTemplateCustomer')],
    made<ScheduleTemplateDto>(),
  ),
  editScheduleTemplate: put(
    '/schedule-templates',
    [body<ScheduleTemplateDto>('editScheduleTemplateCustomer')],
    json<ScheduleTemplateDto>(),
  ),
  deleteScheduleTemplate: del('/schedule-templates/{id}', [textPath('id')], noAccept),
}) {}
