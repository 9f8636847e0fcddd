import { Injectable } from '@angular/core';
import { noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, query, textPath } from '../frame/parameters';
import * as dsApi from '../device-storage/ds-api';
import { dsAdminPackage } from './package';

@Injectable({ providedIn: 'root' })
export class ScheduleTemplatesAdmin extends apiClass(dsAdminPackage, {
  addScheduleTemplate: post('/schedule-templates/admin', [body('addScheduleTemplateAdmin')]),
  deleteScheduleTemplate: del('/schedule-templates/admin/{id}', [textPath('id')], noAccept),
  editScheduleTemplate: put('/schedule-templates/admin', [body('editScheduleTemplateAdmin')]),
  getScheduleTemplates: post('/schedule-templates/admin/get', [body('searchScheduleTemplateAdmin')]),
}) {}

/** The templates of the one user that every call names. */
@Injectable({ providedIn: 'root' })
export class ScheduleTemplatesCustomer extends apiClass(dsAdminPackage, {
  addScheduleTemplate: post('/schedule-templates/customer', [query('userId'), body('addScheduleTemplateCustomer')]),
  deleteScheduleTemplate: del('/schedule-templates/customer/{id}', [query('userId'), textPath('id')], noAccept),
  editScheduleTemplate: put('/schedule-templates/customer', [query('userId'), body('editScheduleTemplateCustomer')]),
  getScheduleTemplates: get('/schedule-templates/customer', [query('userId')]),
}) {}

@Injectable({ providedIn: 'root' })
export class ScheduleTypes extends apiClass(dsAdminPackage, {
  getScheduleTypes: get('/schedule-types'),
}) {}

@Injectable({ providedIn: 'root' })
export class Schedules extends apiClass(dsAdminPackage, dsApi.Schedules.operations) {}
