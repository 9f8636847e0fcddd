/*
 * Declares the operations that query recorded events, with one class for each kind of event.
 * eventOperations builds the same four for a kind: a count and the data, each in a plain and a
 * by-animals form. A class passes the code that goes into the path, the record type and, if it
 * differs from the default, the name of the request body. GPSPositions adds two operations for the
 * map.
 */
import { Injectable } from '@angular/core';
import type {
  ActivityDto,
  CollarLogDto,
  MortalityDto,
  MortalityImplantDto,
  ProximityDto,
  SeparationDto,
  TrapEventDto,
  VaginalImplantDto,
  VirtualFenceEventDto,
} from '#common/records/events/event';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto, PositionDto } from '#common/records/events/position';
import { json, list } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { post } from '../frame/operation';
import { body } from '../frame/parameters';
import { webPackage } from './package';

/**
 * The code goes straight into the path: act gives /events/act/get-count and /events/act/get-data.
 * Dto only types the rows at compile time, so a wrong pairing of code and type is not noticed by
 * the compiler.
 */
function eventOperations<Dto>(code: string, requestName = 'dataRequestDto') {
  // One request body serves counting and reading, so the same filter can be passed to both.
  const request = body<EventRequestDto>(requestName);
  return {
    getCount: post(`/events/${code}/get-count`, [request], json<number>()),
    getCountByAnimals: post(`/events/${code}/get-count-by-animals`, [request], json<number>()),
    getData: post(`/events/${code}/get-data`, [request], list<Dto>()),
    getDataByAnimals: post(`/events/${code}/get-data-by-animals`, [request], list<Dto>()),
  };
}

/**
 * Kept outside the class because the map operations use it directly, while eventOperations needs
 * just its name.
 */
const positionRequest = body<EventRequestDto>('positionRequestDto');

/**
 * Taking the name from positionRequest keeps the body name the same in all six operations. The two
 * map operations have paths and a row type of their own.
 */
@Injectable({ providedIn: 'root' })
export class GPSPositions extends apiClass(webPackage, {
  ...eventOperations<PositionDto>('gps', positionRequest.name),
  getMapPositions: post('/events/gps/map/get-data', [positionRequest], list<MapPositionsDto>('positions')),
  getMapPositionsByAnimals: post(
    '/events/gps/map/get-data-by-animals',
    [positionRequest],
    list<MapPositionsDto>('positions'),
  ),
}) {}

/**
 * Names its request activityRequestDto; the name changes neither the path nor the type of the
 * request.
 */
@Injectable({ providedIn: 'root' })
export class Activities extends apiClass(webPackage, eventOperations<ActivityDto>('act', 'activityRequestDto')) {}

/**
 * Leaves the name out and so uses dataRequestDto, as do mortality implants, proximities,
 * separations and vaginal implants.
 */
@Injectable({ providedIn: 'root' })
export class CollarLogs extends apiClass(webPackage, eventOperations<CollarLogDto>('clg')) {}

@Injectable({ providedIn: 'root' })
export class Mortalities extends apiClass(webPackage, eventOperations<MortalityDto>('mor', 'mortalityRequestDto')) {}

@Injectable({ providedIn: 'root' })
export class MortalityImplants extends apiClass(webPackage, eventOperations<MortalityImplantDto>('mit')) {}

@Injectable({ providedIn: 'root' })
export class Proximities extends apiClass(webPackage, eventOperations<ProximityDto>('prx')) {}

@Injectable({ providedIn: 'root' })
export class Separations extends apiClass(webPackage, eventOperations<SeparationDto>('sep')) {}

/**
 * The code is part of the service's path, so it cannot be renamed to match the three-letter ones.
 */
@Injectable({ providedIn: 'root' })
export class TrapEvents extends apiClass(webPackage, eventOperations<TrapEventDto>('trap', 'trapEventRequestDto')) {}

@Injectable({ providedIn: 'root' })
export class VaginalImplants extends apiClass(webPackage, eventOperations<VaginalImplantDto>('vit')) {}

@Injectable({ providedIn: 'root' })
export class VirtualFenceEvents extends apiClass(
  webPackage,
  eventOperations<VirtualFenceEventDto>('vfe', 'virtualFenceRequestDto'),
) {}
