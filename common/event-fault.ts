import type { AnyEventDto } from './records/events/any-event';

export interface EventFault {
  field: keyof AnyEventDto;
  reason: string;
}

/** What files hold of the cloud's numbers, which have up to 64 bits. */
const longNumbers = ['idDevice', 'idSensor'] as const;

/** And of the fields that the databases keep as whole numbers of 32 bits. */
const wholeNumbers = [
  'ecefX',
  'ecefY',
  'ecefZ',
  'activity1',
  'activity2',
  'activity3',
  'activityLevel',
  'heartRate',
  'rssi',
] as const;

/** And those that PostgreSQL keeps as floating-point numbers of 32 bits. */
const shortFloats = ['dop', 'positionError', 'activity', 'temperature', 'mainVoltage', 'backupVoltage'] as const;

/** Why the databases cannot hold an event from a file, if they cannot. */
export function findEventFault(event: AnyEventDto): EventFault | undefined {
  if (!event.originCode) return { field: 'originCode', reason: 'must not be empty' };
  for (const field of longNumbers) {
    const value = event[field];
    if (value != null && !Number.isSafeInteger(value)) return { field, reason: `${value} is out of range` };
  }
  for (const field of wholeNumbers) {
    const value = event[field];
    // A bitwise operator cuts its operands down to 32 bits.
    if (value != null && (value | 0) !== value) {
      return { field, reason: `${value} needs to be a whole number between -2147483648 and 2147483647` };
    }
  }
  for (const field of shortFloats) {
    const value = event[field];
    if (!value) continue;
    const kept = Math.fround(value);
    if (kept === 0 || !Number.isFinite(kept)) return { field, reason: `${value} is out of range` };
  }
  return undefined;
}
