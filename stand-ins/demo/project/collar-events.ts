/*
 * Derives a collar's non-position events from its track plan, its parameters and its finished
 * positions. The inner helper series lays out evenly spaced events that end shortly before the
 * plan does; mortality messages and fence crossings are added one by one after it. Sensor series
 * appear just where the matching parameter is set. A single random stream seeded with the collar's
 * id feeds the values, so adding or reordering a draw changes those drawn after it.
 */
import { booleanPointInPolygon } from '@turf/boolean-point-in-polygon';
import { polygon } from '@turf/helpers';
import type { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { PositionDto } from '#common/records/events/position';
import type { CollarDto } from '#common/records/items/device';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { parameterValue } from '../catalogue/parameters';
import { Random } from '../random';
import { DAY, HOUR, iso, MINUTE } from '../time';
import { airTemperature, liveliness, sunElevation, type TrackPlan } from '../track';

/**
 * A type may occur in several batches of one collar: two fences give two VirtualFence batches.
 */
export type EventBatch = [type: EventType, events: AnyEventDto[]];

type Details = Omit<AnyEventDto, 'idDevice'>;

/**
 * Walks the positions in the order given and reports just the changes of side. The animal counts
 * as inside at first, so a track that begins outside opens with a leaving event. Positions without
 * coordinates are skipped and leave the remembered side as it was.
 */
function fenceCrossings({ fencePoints }: VirtualFenceConstructionRuleDto, positions: PositionDto[]): AnyEventDto[] {
  // GeoJSON wants longitude before latitude and a ring that ends on its first point, hence the
  // repeated fencePoints[0].
  const fence = polygon([[...fencePoints, fencePoints[0]].map(({ longitude, latitude }) => [longitude, latitude])]);
  let wasInside = true;
  return positions.flatMap(({ idDevice, acquisitionTime, scts, originCode, latitude, longitude }) => {
    if (latitude === undefined || longitude === undefined) return [];
    if (booleanPointInPolygon([longitude, latitude], fence) === wasInside) return [];
    // Flipped before the event is built, so vfEntered tells the new side: true on entering, false
    // on leaving.
    wasInside = !wasInside;
    return [{ idDevice, acquisitionTime, scts, originCode, latitude, longitude, vfEntered: wasInside }];
  });
}

/** Everything but positions, as far as the collar is set up for it. */
export function collarEvents(
  historyDays: number,
  collar: CollarDto,
  plan: TrackPlan,
  positions: PositionDto[],
): EventBatch[] {
  const batches: EventBatch[] = [];
  const random = new Random(-collar.id);
  // A missing parameter becomes 0, which the conditions below read as switched off.
  const setting = (identifier: number) => Number(parameterValue(collar.parameterDataList, 10, identifier) ?? 0);
  // The details come last so that a series can replace a default, as Activity does with
  // originCode.
  const event = (time: number, details: Details): AnyEventDto => ({
    idDevice: collar.id,
    acquisitionTime: iso(time),
    scts: iso(time + 2 * MINUTE),
    originCode: plan.originCode,
    ...details,
  });

  /** Events at a steady pace over the collar's last days; `describe` is told how many more follow. */
  function series(
    type: EventType,
    days: number,
    interval: number,
    describe: (time: number, left: number) => Details,
  ): void {
    // Half the history is the ceiling: with 14 days of it, CollarLog covers min(24, 7) = 7 days,
    // and 7 / 2 rounds down to 3 events.
    const count = Math.floor((Math.min(days, historyDays / 2) * DAY) / interval);
    const events = Array.from({ length: count }, (_, index) => {
      const left = count - 1 - index;
      // Counted back from the end: the newest event (left 0) lies 20 minutes before plan.to, and
      // the oldest comes first.
      const time = plan.to - 20 * MINUTE - left * interval;
      return event(time, describe(time, left));
    });
    batches.push([type, events]);
  }

  series('CollarLog', 24, 2 * DAY, (_, left) => ({
    logType: left % 3 === 2 ? 'SYSTEM_LOG' : 'TRANSMISSION_LOG',
    value: random.whole(0x01000000, 0x05ffffff),
  }));

  if (setting(5)) {
    // A collar must not meet itself: for 41001 the list shrinks to 41003 and 41007, which the
    // indexes 0 and 1 still cover.
    series('Proximity', 30, 7 * HOUR, () => ({
      idSensor: [41001, 41003, 41007].filter((id) => id !== collar.id)[random.whole(0, 1)],
      rssi: random.whole(-118, -62),
      alive: true,
    }));
    series('Activity', historyDays > 30 ? 3 : 0.25, 5 * MINUTE, (time) => {
      const sun = sunElevation(time, plan.home);
      const level = () => Math.round(liveliness(sun) * random.between(10, 150));
      return {
        activity1: level(),
        activity2: level(),
        activity3: level(),
        activityModeCode: 'ACTIVITY_MEASUREMENT_300S',
        activityModeDt: 300,
        temperature: airTemperature(time, sun),
        originCode: 'COLLAR',
      };
    });
  }
  if (setting(22)) {
    series('MortalityImplant', 30, 12 * HOUR, () => ({
      idSensor: setting(22),
      extendedMessageType: 'STATUS',
      heartRate: random.whole(48, 76),
      temperature: random.whole(380, 391) / 10,
      reserved: random.whole(0, 40),
    }));
  }
  if (setting(17)) {
    // The two newest messages tell of the expulsion: left 1 reports it and left 0 has lost
    // contact, both with a temperature far below the body's and no activity.
    series('VaginalImplant', 30, 12 * HOUR, (_, left) => ({
      idSensor: setting(17),
      extendedMessageType: left === 0 ? 'NO_CONTACT' : left === 1 ? 'EXPELLED' : 'STATUS',
      expelled: left <= 1,
      temperature: left <= 1 ? random.whole(6, 12) : random.whole(382, 392) / 10,
      activityLevel: left <= 1 ? 0 : random.whole(5, 60),
    }));
  }
  if (setting(38)) {
    // Contact is lost at left 2, 11, 20 and so on, so the two newest messages still have it.
    series('Separation', 30, 12 * HOUR, (_, left) => ({
      idSensor: setting(38),
      extendedMessageType: left % 9 === 2 ? 'NO_CONTACT' : 'STATUS',
      received: left % 9 !== 2,
      alive: true,
    }));
  }

  // The message follows a day after death: an animal that died two days ago is reported at the
  // start of yesterday.
  if (plan.diedAt) batches.push(['Mortality', [event(plan.diedAt + DAY, { status: 'MORTALITY' })]]);
  if (collar.id % 4 === 3) batches.push(['Mortality', [event(plan.to - 3 * DAY, { status: 'LOW_ACTIVITY' })]]);
  for (const fence of collar.virtualFenceConstructionRules ?? [])
    batches.push(['VirtualFence', fenceCrossings(fence, positions)]);
  return batches;
}
