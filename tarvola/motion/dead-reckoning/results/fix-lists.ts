import type { FixDto } from '#common/records/events/position';
import type { MapPositionsList } from '#web/map/library/items/map-positions-list';
import { driftColor } from '../map/map-look';
import type { ShownSession } from './comparison';

// The map tells lists apart by id, and one collar can have several.
const skippedIdOffset = 1_000_000;
const comparedIdOffset = 2_000_000;

/** The selected session's kept fixes, then its left-out ones, then the compared sessions' fixes. */
export function fixLists(
  own: ShownSession,
  skippedTimes: ReadonlySet<string>,
  compared: readonly ShownSession[],
): MapPositionsList[] {
  const isSkipped = ({ acquisitionTime }: FixDto) => skippedTimes.has(acquisitionTime);
  const listOf = ({ session, color, fixes }: ShownSession): MapPositionsList => ({
    id: session.collarId,
    name: session.deployment?.animalName || `Collar ${session.collarId}`,
    color,
    positions: fixes.toReversed(),
  });

  const lists = [listOf({ ...own, fixes: own.fixes.filter((fix) => !isSkipped(fix)) })];
  const skipped = own.fixes.filter(isSkipped);
  if (skipped.length > 0) {
    lists.push({
      ...lists[0],
      id: lists[0].id + skippedIdOffset,
      color: driftColor,
      positions: skipped,
      hideTrack: true,
    });
  }
  compared.map(listOf).forEach((list, index) => {
    if (list.positions.length === 0) return;
    const isTaken = lists.some(({ id }) => id === list.id);
    lists.push(isTaken ? { ...list, id: list.id + (index + 1) * comparedIdOffset } : list);
  });
  return lists;
}

/** Every status of running work brings new records; the map must not redraw its fixes for them. */
export function areFixListsEqual(first: readonly MapPositionsList[], second: readonly MapPositionsList[]): boolean {
  return (
    first.length === second.length &&
    first.every(({ id, name, color, positions }, index) => {
      const other = second[index];
      return (
        id === other.id &&
        name === other.name &&
        color === other.color &&
        positions.length === other.positions.length &&
        positions.every((fix, place) => fix === other.positions[place])
      );
    })
  );
}
