/*
 * Prepares imported events and positions before they are used further. Three of the functions
 * change the given events in place: they move activity values to their channels, replace an
 * ambiguous message type, and settle dates that have two readings. Removing duplicates builds a
 * new list instead and leaves the given one as it is.
 */
import type { AnyEventDto } from '#common/records/events/any-event';
import type { PositionDto } from '#common/records/events/position';
import type { CollarDto } from '#common/records/items/device';
import { dateReadingsSeparator, isValidImportDate } from '#web/shared/import/date-parsers';

export type DateFormat = 'DD/MM/YYYY' | 'MM/DD/YYYY';

const positionsBetweenPauses = 100_000;
const timeFields = ['acquisitionTime', 'scts'] as const;
const channelFields = { CHANNEL_1: 'activity1', CHANNEL_2: 'activity2', CHANNEL_3: 'activity3' } as const;

/** Our export lists the axes X, Y and Z; each goes back to the channel that measures it on the collar. */
export function restoreActivityChannels(events: readonly AnyEventDto[], collars: readonly CollarDto[]): void {
  const collarsById = new Map(collars.map((collar) => [collar.id, collar]));
  for (const event of events) {
    const collar = collarsById.get(event.idDevice);
    // Stops at the first event of an unknown collar; the events before it have been changed by
    // then.
    if (!collar) throw new Error(`Need Data Manager access to collar ${event.idDevice} to import data.`);
    const { x, y, z } = collar.deviceTypeActivityChannelOrientations ?? {};
    // All three are read before any is written, because axes and channels can be crossed. If X
    // belongs to channel 2 and Y to channel 1, writing `activity2` first would otherwise lose the
    // value that Y still needs.
    const { activity1, activity2, activity3 } = event;
    if (x) event[channelFields[x]] = activity1;
    if (y) event[channelFields[y]] = activity2;
    if (z) event[channelFields[z]] = activity3;
  }
}

/** Tessary X has one name for three kinds of separation message. */
export function resolveAlarmMessages(events: readonly AnyEventDto[]): void {
  for (const event of events) {
    if (String(event.extendedMessageType) !== 'Alarm Message') continue;
    // `alive` counts only for a message that was received.
    if (event.received) event.extendedMessageType = event.alive ? 'STATUS' : 'MORTALITY';
    else event.extendedMessageType = 'NO_CONTACT';
  }
}

/** Settles the dates that can be read in two ways, all in the same way. Asks only when the dates themselves do not tell. */
export async function resolveDateFormat(
  events: readonly AnyEventDto[],
  ask: () => Promise<DateFormat | undefined>,
): Promise<void> {
  // One entry for each time field that holds two readings, the day-first one at index 0 and the
  // month-first one at index 1.
  const unclear = events.flatMap((event) =>
    timeFields.flatMap((field) => {
      const time = event[field];
      return time?.includes(dateReadingsSeparator) ? { event, field, readings: time.split(dateReadingsSeparator) } : [];
    }),
  );
  if (unclear.length === 0) return;

  // A format fits only if its reading is valid for every unclear date. A single date without a
  // valid month-first reading therefore settles all of them as day first, and nobody is asked.
  const [fitsDayFirst, fitsMonthFirst] = [0, 1].map((index) =>
    unclear.every(({ readings }) => isValidImportDate(readings[index])),
  );
  if (!fitsDayFirst && !fitsMonthFirst)
    throw new Error('Incompatible date format. Mixed format DD/MM/YYYY and MM/DD/YYYY');

  let isDayFirst = fitsDayFirst;
  if (fitsDayFirst && fitsMonthFirst) {
    const format = await ask();
    if (!format) throw new Error('No date format selected');
    isDayFirst = format === 'DD/MM/YYYY';
  }
  // The only place that writes, after everything that can throw, so a failed or cancelled choice
  // leaves all events untouched.
  for (const { event, field, readings } of unclear) event[field] = readings[isDayFirst ? 0 : 1];
}

/** One position for each collar and time, in the place of the first. */
export async function withoutDuplicates(positions: readonly PositionDto[]): Promise<PositionDto[]> {
  const survivors: PositionDto[] = [];
  const placesByCollar = new Map<number, Map<number | string | undefined, number>>();
  for (const [index, position] of positions.entries()) {
    // Gives the event loop a turn after each 100,000 positions, first at index 99,999, so that a
    // long list does not block the page throughout.
    if (index % positionsBetweenPauses === positionsBetweenPauses - 1)
      await new Promise((resume) => setTimeout(resume));
    const { idDevice, acquisitionTime } = position;
    const places = placesByCollar.get(idDevice) ?? new Map<number | string | undefined, number>();
    placesByCollar.set(idDevice, places);
    // Parsing makes different spellings of one moment equal. A text that cannot be parsed is its
    // own key, and the positions of a collar that lack a time share the key `undefined`.
    const time = Date.parse(acquisitionTime ?? '') || acquisitionTime;
    const place = places.get(time);
    // `push` returns the new length, so one less is the index of the position just added.
    if (place === undefined) places.set(time, survivors.push(position) - 1);
    else survivors[place] = preferBetterPosition(survivors[place], position);
  }
  return survivors;
}

const hasFix = ({ fixType }: PositionDto) => Boolean(fixType) && fixType !== 'NO_FIX';

/**
 * Validity outweighs the fix: a valid position without a fix beats an invalid one that has it. If
 * both are equally valid, the later one wins, unless only the earlier one has a fix.
 */
function preferBetterPosition(survivor: PositionDto, next: PositionDto): PositionDto {
  if (Boolean(survivor.isValid) !== Boolean(next.isValid)) return survivor.isValid ? survivor : next;
  return hasFix(survivor) && !hasFix(next) ? survivor : next;
}
