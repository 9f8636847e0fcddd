/*
 * Turns the joined payload of a device's answer into telemetry items or a schedule. Both readers
 * walk through the bytes with an offset that each record moves on by its own size, so a wrong size
 * would shift all that follows. A remainder too short to begin a record is ignored.
 */
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto, ScheduleRuleDto } from '#common/records/schedules/schedule';
import type { TelemetryItem } from '#desktop/hardwareInterop/contract/records';
import { TimeUtil } from '#desktop/support/time.util';
import { USER_SIDE } from './frame';

const RECORD_HEADER_SIZE = 4;
/**
 * Covers the sequence count and the two dates. With just 5 or 6 bytes left, a rule is still read
 * and its period length becomes 0.
 */
const SHORTEST_RULE = 5;
const WITH_SKIP_COUNT = new Set<ScheduleType>(['CAMERA', 'VIRTUAL_FENCE']);
const WITH_FIX_RATE = new Set<ScheduleType>(['GPS', 'PROXIMITY']);
/** A communication sequence has room for a fix rate, which means nothing there. */
const WITH_LONG_SEQUENCES = new Set<ScheduleType>([...WITH_FIX_RATE, 'COMMUNICATION']);

/** A field that the payload does not hold in full reads as 0. */
function unsigned(payload: Uint8Array, offset: number, size: number): number {
  if (offset + size > payload.length) return 0;
  // Goes from the last byte to the first because the lowest byte comes first: 10 0E 01 gives
  // 0x010E10 = 69136.
  return payload.subarray(offset, offset + size).reduceRight((value, byte) => value * 256 + byte, 0);
}

export class BleParseCommandHardware {
  static telemetry(payload: Uint8Array, isUser: boolean): TelemetryItem[] {
    const items: TelemetryItem[] = [];
    for (let offset = 0; offset + RECORD_HEADER_SIZE <= payload.length;) {
      const start = offset + RECORD_HEADER_SIZE;
      const [subsystem, parameter, validity, length] = payload.subarray(offset, start);
      // Moves to the end of the value, which is also where the next record begins: 01 04 01 02 40
      // 9B takes the offset from 0 to 6. A value cut off by the end of the payload comes out
      // shorter.
      offset = start + length;
      items.push({
        subsystem: isUser ? subsystem | USER_SIDE : subsystem,
        parameter,
        value: [...payload.subarray(start, offset)],
        isInvalid: validity === 0,
      });
    }
    return items;
  }

  static schedule(payload: Uint8Array, scheduleType: ScheduleType, userDefined = true): ScheduleDto {
    const rules: ScheduleRuleDto[] = [];
    for (let offset = 0; offset + SHORTEST_RULE <= payload.length;) {
      const { rule, size } = BleParseCommandHardware.scheduleRule(payload, offset, scheduleType);
      rules.push(rule);
      offset += size;
    }
    return { scheduleType, rules, userDefined };
  }

  static scheduleRule(payload: Uint8Array, offset: number, type: ScheduleType) {
    const word = (at: number) => unsigned(payload, at, 2);
    const hasSkipCount = WITH_SKIP_COUNT.has(type);
    // The skip count takes one byte between the end date and the period length, which is therefore
    // found from the end of the header.
    const headerSize = hasSkipCount ? 8 : 7;
    const sequenceSize = WITH_LONG_SEQUENCES.has(type) ? 7 : 4;
    const rule: ScheduleRuleDto = {
      startTime: BleParseCommandHardware.daysToIso(word(offset + 1)),
      endTime: BleParseCommandHardware.daysToIso(word(offset + 3)),
      skipCount: hasSkipCount ? payload.at(offset + 5) : undefined,
      periodLength: word(offset + headerSize - 2),
      sequences: Array.from({ length: payload[offset] }, (_, index) => {
        const start = offset + headerSize + index * sequenceSize;
        // For a communication schedule these three bytes are stepped over but not reported.
        const fixRate = WITH_FIX_RATE.has(type) ? unsigned(payload, start + 4, 3) : undefined;
        return { offset: word(start), duration: word(start + 2), fixRate };
      }),
    };
    // With one sequence, a GPS rule takes 7 + 7 = 14 bytes and a camera rule 8 + 4 = 12.
    return { rule, size: headerSize + rule.sequences.length * sequenceSize };
  }

  static daysToIso(daysSince2000: number): string {
    // Day 0 is 1 January 2000. As 2000 was a leap year, day 366 is 1 January 2001.
    return TimeUtil.toString(TimeUtil._2000() + TimeUtil.days(daysSince2000));
  }
}
