/*
 * Ties the abstract rule schedule editor to one schedule type per class: each constructor only
 * passes its type string up, and the base class looks up the matching configuration with it. As
 * the classes are provided in root, everything that injects one from the root injector shares the
 * same instance, along with its unfinished edits.
 */
import { Injectable } from '@angular/core';
import { ScheduleService } from './schedule.service';

@Injectable({ providedIn: 'root' })
export class CommunicationScheduleService extends ScheduleService {
  constructor() {
    super('COMMUNICATION');
  }
}

@Injectable({ providedIn: 'root' })
export class VhfScheduleService extends ScheduleService {
  constructor() {
    super('VHF');
  }
}

@Injectable({ providedIn: 'root' })
export class ProximityScheduleService extends ScheduleService {
  constructor() {
    super('PROXIMITY');
  }
}

@Injectable({ providedIn: 'root' })
export class GpsScheduleService extends ScheduleService {
  constructor() {
    super('GPS');
  }
}

@Injectable({ providedIn: 'root' })
export class DuvrinGpsScheduleService extends ScheduleService {
  constructor() {
    super('DUVRIN_GPS');
  }
}

@Injectable({ providedIn: 'root' })
export class ExternalSensorScheduleService extends ScheduleService {
  constructor() {
    super('EXTERNAL_SENSOR_RECEIVER');
  }
}

@Injectable({ providedIn: 'root' })
export class VirtualFenceScheduleService extends ScheduleService {
  constructor() {
    super('VIRTUAL_FENCE');
  }
}
