import { Injectable } from '@angular/core';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ConvertedScheduleDto } from '#common/records/schedules/schedule-template';
import { bytes, json } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { post } from '../frame/operation';
import { body, flag, optionalQuery, query } from '../frame/parameters';
import { dsPackage } from './package';

@Injectable({ providedIn: 'root' })
export class ConfigFiles extends apiClass(dsPackage, {
  generateDssModel: post('/config-files/generate-dss-model', [body('configFile')]),
}) {}

@Injectable({ providedIn: 'root' })
export class Schedules extends apiClass(dsPackage, {
  /** The body holds the lines of the XML document. */
  fromXmlString: post(
    '/schedules/from-xml-string',
    [
      query<ScheduleType>('scheduleType'),
      body<readonly string[]>('requestBody'),
      flag('confirmDefaultSkipCountIsNotSupported'),
    ],
    json<ConvertedScheduleDto>(),
  ),
  toXmlString: post(
    '/schedules/to-xml-string',
    [body('singleSchedule'), optionalQuery<string>('cameraDeviceTypeId')],
    bytes('application/xml'),
  ),
}) {}
