/*
 * Declares the one operation that sends wildlife events to the upload collector. A caller fills a
 * message with lists of records, and the operation posts it as a single JSON-style body named
 * wildlifeMsgDTO. Nothing is read from the answer as a typed record.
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
import type { PositionDto } from '#common/records/events/position';
import { noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { post } from '../frame/operation';
import { body } from '../frame/parameters';
import { uploadCollectorPackage } from './package';

/** One list for each kind of event; the collector numbers the records itself. */
interface WildlifeMessage {
  /**
   * Each list is optional and its records are Partial, so a message with one kind of event, or
   * with none, still compiles. The types will not point out a record that lacks a field.
   */
  activities?: readonly Partial<ActivityDto>[];
  collarLogs?: readonly Partial<CollarLogDto>[];
  gpsPositions?: readonly Partial<PositionDto>[];
  mortalities?: readonly Partial<MortalityDto>[];
  mortalityImplants?: readonly Partial<MortalityImplantDto>[];
  proximities?: readonly Partial<ProximityDto>[];
  separations?: readonly Partial<SeparationDto>[];
  trapEvents?: readonly Partial<TrapEventDto>[];
  vaginalImplants?: readonly Partial<VaginalImplantDto>[];
  virtualFences?: readonly Partial<VirtualFenceEventDto>[];
}

@Injectable({ providedIn: 'root' })
export class WildlifeEventUpload extends apiClass(uploadCollectorPackage, {
  customerWildlifeEventUpload: post(
    '/customer-wildlife-event-upload',
    [body<WildlifeMessage>('wildlifeMsgDTO')],
    noAccept,
  ),
}) {}
