import type { Bounds } from '#common/records/schedules/schedule-bounds';
import { BasicCheck } from './basic-check';

/** A field that is left out passes; null counts as 0. */
export function checkRange(value: number | null | undefined, [least, most]: Bounds, error: string): void {
  BasicCheck.do(value === undefined || (Number(value) >= least && Number(value) <= most), error);
}
