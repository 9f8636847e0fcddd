import { Injectable } from '@angular/core';
import type { ParameterCategoryDto, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import { list } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, post } from '../frame/operation';
import { idsBody } from '../frame/parameters';
import { dsPackage } from './package';

@Injectable({ providedIn: 'root' })
export class ParameterListVersion extends apiClass(dsPackage, {
  getCurrentParameterListVersion: get('/parameter-list-version'),
}) {}

@Injectable({ providedIn: 'root' })
export class ParametersCategories extends apiClass(dsPackage, {
  getParameterCategories: get('/parameter-categories', [], list<ParameterCategoryDto>()),
}) {}

@Injectable({ providedIn: 'root' })
export class ParametersCustomer extends apiClass(dsPackage, {
  getParameters: get('/customer/parameters', [], list<ParameterDto>()),
  getParametersByIds: post('/customer/parameters/get', [idsBody<string>()], list<ParameterDto>()),
}) {}

@Injectable({ providedIn: 'root' })
export class Subsystems extends apiClass(dsPackage, {
  getSubsystems: get('/subsystems', [], list<SubsystemDto>()),
}) {}
