import { Injectable } from '@angular/core';
import { noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, flag, textPath } from '../frame/parameters';
import * as dsApi from '../device-storage/ds-api';
import { dsAdminPackage } from './package';

@Injectable({ providedIn: 'root' })
export class AnimalSpecies extends apiClass(dsAdminPackage, {
  _delete: del('/animal-species/{id}', [textPath('id')], noAccept),
  add: post('/animal-species', [body('animalSpeciesInputDto')]),
  edit: put('/animal-species/{id}', [textPath('id'), body('animalSpeciesInputDto')]),
  get: get('/animal-species', [flag('includeIcons')]),
  getByIds: post('/animal-species/get-by-ids', [body('requestBody')]),
}) {}

@Injectable({ providedIn: 'root' })
export class AnimalSpeciesCustomers extends apiClass(dsAdminPackage, dsApi.AnimalSpeciesCustomers.operations) {}
