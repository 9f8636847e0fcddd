/*
 * Describes the older endpoints under `/rest` for animals, collars and deployments. They all share
 * one answer reader, so a caller gets bytes and has to decode them itself, and no record type is
 * promised for the result.
 */
import { Injectable } from '@angular/core';
import { bytes } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, post } from '../frame/operation';
import { body, flag, int64Path } from '../frame/parameters';
import { webPackage } from './package';

// The old endpoints declare no media type, so their answers arrive as raw bytes even when they are JSON.
const anything = bytes('*/*');

/**
 * The list and the creation of animals share the path `/rest/animals` and differ only in the HTTP
 * method; groups follow the same pattern one level below.
 */
@Injectable({ providedIn: 'root' })
export class OldAnimals extends apiClass(webPackage, {
  addAnimal: post('/rest/animals', [body('animalDto')], anything),
  addAnimalGroup: post('/rest/animals/groups', [body('groupDto')], anything),
  getAllAnimalsWithAggregatedInformation: get('/rest/animals', [flag('withAdditionalFields')], anything),
  getAnimalGroups: get('/rest/animals/groups', [], anything),
}) {}

/**
 * The collar id is sent as a 64-bit path value, while the event details in the newer `Collars`
 * class take an `int32Path`.
 */
@Injectable({ providedIn: 'root' })
export class OldCollars extends apiClass(webPackage, {
  addCollar: post('/rest/collars', [body('registerCollarDto')], anything),
  addCollarGroup: post('/rest/collars/groups', [body('groupDto')], anything),
  getAllCollarGroups: get('/rest/collars/groups', [], anything),
  getAllCollarsWithAggregatedInformation: get('/rest/collars', [flag('withAdditionalFields')], anything),
  getCollarById: get('/rest/collars/{collarId}', [int64Path('collarId')], anything),
}) {}

/**
 * In `createDeployment` the `id` stands after `animals` in the path, so it is an animal's id and
 * not a deployment's. `getOverlappingDeployments` is a POST despite its name, because it sends a
 * deployment as its body.
 */
@Injectable({ providedIn: 'root' })
export class OldDeployments extends apiClass(webPackage, {
  createDeployment: post('/rest/deployments/animals/{id}', [int64Path('id'), body('deploymentDto')], anything),
  getDeployments: get('/rest/deployments', [], anything),
  getOverlappingDeployments: post(
    '/rest/animals/{animalId}/deployments/request-for-deployment',
    [int64Path('animalId'), body('deploymentDto')],
    anything,
  ),
}) {}
