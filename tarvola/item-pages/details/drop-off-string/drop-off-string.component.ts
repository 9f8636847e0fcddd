/*
 * Turns a drop-off record into a title and rows of text for a dialog. The rows are built once from
 * the dialog's data, and the release time is written either as a span or as a point in time,
 * depending on its mode.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { DropOffDto } from '#common/records/items/device';
import { DetailsRowsComponent } from '#web/items/widgets/details-rows/details-rows.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { presentRows } from '#web/shared/components/device-specs/spec-row';
import { toDateTime } from '#web/shared/dates/date-time';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { deviceEpochMilliseconds } from '#web/shared/format/date-texts';
import { Translator } from '#web/shared/format/translator';

/**
 * Must run from the largest unit to the smallest, since each unit counts only what the larger ones
 * have left over.
 */
const spanUnits = Object.entries({ w: 604_800_000, d: 86_400_000, h: 3_600_000, m: 60_000, s: 1000, ms: 1 });

/**
 * 90_061_000 gives 1 d and leaves 3_661_000, then 1 h, 1 m and 1 s: "1 d 1 h 1 m 1 s". A unit that
 * counts 0 returns an empty array, which flatMap drops.
 */
function timeSpanText(milliseconds: number): string {
  let rest = milliseconds;
  const parts = spanUnits.flatMap(([unit, size]) => {
    const count = Math.floor(rest / size);
    rest %= size;
    return count > 0 ? `${count} ${unit}` : [];
  });
  return parts.join(' ');
}

/**
 * The unit depends on the mode: a relative time is in milliseconds, any other in seconds from the
 * device epoch, hence the factor of 1000. Zero and a missing time both give an empty text.
 */
function releaseTimeText({ releaseTime, releaseTimeMode }: DropOffDto): string {
  if (!releaseTime) return '';
  if (releaseTimeMode === 'RELATIVE') return timeSpanText(releaseTime);
  const time = toDateTime(deviceEpochMilliseconds + releaseTime * 1000, 'utc');
  // A value that could not be read from the device arrives as a text that says so.
  return time.isValid ? time.toFormat('yyyy-MM-dd HH:mm:ss') : String(releaseTime);
}

/** When and how a drop-off releases its collar. */
@Component({
  selector: 'quillmark-dropoff-string',
  imports: [CardComponent, DetailsRowsComponent],
  templateUrl: './drop-off-string.component.html',
  styleUrl: './drop-off-string.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DropoffStringComponent extends DialogContent<DropOffDto> {
  /**
   * Every type other than INTERNAL is titled External.
   */
  protected readonly title = `${this.data.type === 'INTERNAL' ? 'Internal' : 'External'} Drop Off for Collar ${this.data.collarId ?? ''}`;

  /**
   * An undefined radioFiring passes false on instead of a text, so an unknown state is not given
   * out as Disabled.
   */
  protected readonly rows = presentRows({
    'Drop Off ID': this.data.id,
    'Radio Firing': this.data.radioFiring !== undefined && (this.data.radioFiring ? 'Enabled' : 'Disabled'),
    'Release Time Mode': Translator.releaseTimeMode(this.data.releaseTimeMode),
    'Release Time [UTC]': releaseTimeText(this.data),
  });
}
