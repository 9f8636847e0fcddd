/*
 * Turns raw record fields into the labelled values of a top bar, one function for each kind of
 * fact. The functions keep no state and leave the wording of dates, distances and statuses to the
 * shared formatters.
 */
import type { PositionDto } from '#common/records/events/position';
import { Translator } from '#web/shared/format/translator';
import { distanceText } from '../detail-texts';

/**
 * The header is required while `value` may be undefined, so a fact without data still names
 * itself.
 */
export interface TopBarFact {
  header: string;
  value: string | number | undefined;
  extraInfo?: string;
  tooltip?: string;
}

/**
 * The time goes into `extraInfo` only together with both coordinates.
 */
export function positionFact(position: Partial<PositionDto> | undefined): TopBarFact {
  const header = 'Recent Position LAT/LON';
  if (!position?.latitude || !position.longitude) return { header, value: undefined };
  return { header, value: Translator.roundPosition(position), extraInfo: Translator.utcDate(position.acquisitionTime) };
}

export function distanceFact(metres: number | undefined): TopBarFact {
  return { header: 'Distance', value: distanceText(metres), tooltip: 'Distance to last position' };
}

export function mortalityFact(status: string | undefined): TopBarFact {
  const value = Translator.mortalityStatusShort(status);
  return { header: 'Status', value, tooltip: 'Mortality Status of the recent position' };
}

export function receptionFact(lastReception: string | undefined): TopBarFact {
  return { header: 'Last Reception [UTC]', value: Translator.utcDate(lastReception) };
}
