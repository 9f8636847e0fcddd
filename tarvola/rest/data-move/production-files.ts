/*
 * Declares the calls that file generated schedules and production test results. Each class passes
 * a table of operations to `apiClass`, in which an entry joins a verb, a path and its parameters.
 */
import { Injectable } from '@angular/core';
import { apiClass } from '../frame/api-class';
import { get, post, withQueryOrder } from '../frame/operation';
import { body, flag, optionalFormFile, optionalQuery, query } from '../frame/parameters';
import { dataMovePackage } from './package';

const fakturaCode = query('fakturaCode');
/**
 * Spread into four operations. Both may be omitted, so they stand after the required parameters.
 */
const configuration = [optionalQuery('prioNo'), optionalQuery('configNo')] as const;

@Injectable({ providedIn: 'root' })
export class TolvenarGeneratedScheduleFiles extends apiClass(dataMovePackage, {
  storeScheduleFile: post('/tolvenar-generated-schedule-files', [query<string>('fileName'), body('fileContent')]),
}) {}

/**
 * `withQueryOrder` gives the query parameters an order of their own: `moveFiles` takes
 * `fakturaCode` first but lists `dropOffIds` first. In both uses the list names every query
 * parameter of the operation, so a new one belongs in two places.
 */
@Injectable({ providedIn: 'root' })
export class ProductionTestFiles extends apiClass(dataMovePackage, {
  getConfigFilesAndRunDataMoveCheck: withQueryOrder(
    ['onlyDropOffs', 'requiredFileTypes'],
    post('/productionTestFiles/get-config-files-and-run-data-move-check', [
      query<readonly string[]>('requiredFileTypes'),
      body('requestBody'),
      flag('onlyDropOffs'),
    ]),
  ),
  getMovePaths: get('/productionTestFiles/movePaths', [fakturaCode, ...configuration]),
  moveFiles: withQueryOrder(
    ['dropOffIds', 'fakturaCode', 'prioNo', 'configNo', 'onlyDropOffs'],
    post('/productionTestFiles/moveFiles', [
      fakturaCode,
      query<boolean>('onlyDropOffs'),
      body('device'),
      optionalQuery<readonly number[]>('dropOffIds'),
      ...configuration,
    ]),
  ),
  storeCollarSpecifications: post('/productionTestFiles/storeCollarSpecifications', [
    fakturaCode,
    ...configuration,
    optionalFormFile('file'),
  ]),
  storeDataCheck: post('/productionTestFiles/storeDataCheck', [
    fakturaCode,
    ...configuration,
    optionalFormFile('file'),
  ]),
}) {}
