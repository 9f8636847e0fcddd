import { Injectable } from '@angular/core';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, textPath } from '../frame/parameters';
import * as dsApi from '../device-storage/ds-api';
import { dsAdminPackage } from './package';

@Injectable({ providedIn: 'root' })
export class ParameterListVersion extends apiClass(dsAdminPackage, dsApi.ParameterListVersion.operations) {}

@Injectable({ providedIn: 'root' })
export class ParametersAdmin extends apiClass(dsAdminPackage, {
  addParameter: post('/parameters', [body('parameterDto')]),
  editParameter: put('/parameters/{id}', [textPath('id'), body('parameterDto')]),
  getParameter: get('/parameters/{id}', [textPath('id')]),
  removeParameter: del('/parameters/{id}', [textPath('id')]),
}) {}

@Injectable({ providedIn: 'root' })
export class ParametersCategories extends apiClass(dsAdminPackage, {
  ...dsApi.ParametersCategories.operations,
  addParameterCategory: post('/parameter-categories', [body('parameterCategoryInputDto')]),
  deleteParameterCategory: del('/parameter-categories/{id}', [textPath('id')]),
  editParameterCategory: put('/parameter-categories/{id}', [textPath('id'), body('parameterCategoryInputDto')]),
}) {}

@Injectable({ providedIn: 'root' })
export class ParametersCustomer extends apiClass(dsAdminPackage, dsApi.ParametersCustomer.operations) {}

@Injectable({ providedIn: 'root' })
export class Subsystems extends apiClass(dsAdminPackage, {
  ...dsApi.Subsystems.operations,
  editSubsystem: put('/subsystems/admin/{subsystemId}', [textPath('subsystemId'), body('subsystemDto')]),
  getSubsystems_1: get('/subsystems/admin'),
}) {}
