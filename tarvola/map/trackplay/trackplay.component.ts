/*
 * Ties the playback bar's template to TrackplayService, which holds the playback's state. Two
 * effects carry the inputs over: one passes on the host's auto-focus choice, the other hands over
 * the tracks and species, which starts the playback afresh. The slider's options derive from the
 * service's range, and a toggled auto-focus is reported back to the host.
 */
import { NgxSliderModule, type Options } from '@angular-slider/ngx-slider';
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatSelectModule } from '@angular/material/select';
import { MatTooltipModule } from '@angular/material/tooltip';
import { DateTime } from 'luxon';
import { acrossDateLine } from '../library/items/date-line';
import type { MapPositionsList, SpeciesMap } from '../library/items/map-positions-list';
import { MapService } from '../library/map.service';
import { TIME_RANGE_OPTIONS } from './playback-settings';
import { REPLAY, TrackplayService } from './trackplay.service';

function formatSliderValue(time: number): string {
  // The format cuts off the seconds, so the time is first rounded to a full one: 12:59:59.9 reads
  // 13:00, not 12:59.
  return DateTime.fromMillis(Math.round(time / 1000) * 1000, { locale: 'en-US' }).toFormat('yyyy-MM-dd HH:mm');
}

/** The playback bar. Its host switches the base map to playback while it is shown. */
@Component({
  selector: 'bm-trackplay',
  imports: [MatButtonModule, MatIconModule, MatSelectModule, MatTooltipModule, NgxSliderModule],
  providers: [TrackplayService],
  templateUrl: './trackplay.component.html',
  styleUrl: './trackplay.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrackplayComponent {
  readonly mapPositions = input<readonly MapPositionsList[]>([]);
  readonly speciesMap = input<SpeciesMap>();
  readonly autoFocusEnabled = input<boolean>();

  /** Gives false when the user closes the bar. */
  readonly isBottomMenuHidden = output<boolean>();
  readonly autoFocusToggled = output<boolean>();

  protected readonly playback = inject(TrackplayService);
  protected readonly fadeOutOptions = TIME_RANGE_OPTIONS;
  protected readonly hasEnded = computed(() => this.playback.startBtn() === REPLAY);

  protected readonly options = computed<Options | undefined>(() => {
    const range = this.playback.range();
    return (
      range && {
        ...range,
        draggableRange: true,
        hideLimitLabels: true,
        animate: false,
        // The clock stands between the steps too.
        enforceStep: false,
        translate: formatSliderValue,
        ariaLabel: 'Start of the visible tracks',
        ariaLabelHigh: 'Playback time',
      }
    );
  });

  constructor() {
    const { mapInstance } = inject(MapService);
    effect(() => {
      const autoFocus = this.autoFocusEnabled();
      // Undefined means that the host has no say, and the stored choice stays.
      if (autoFocus !== undefined) untracked(() => this.playback.updateAutoFocus(autoFocus));
    });
    effect(() => {
      mapInstance();
      // Read for its dependency alone: a new map instance runs the effect again, which puts the
      // tracks on it.
      const lists = acrossDateLine(this.mapPositions());
      const speciesMap = this.speciesMap();
      // The call reads the service's config; if that were tracked, a mere change of speed would
      // start everything over.
      untracked(() => this.playback.onInputsChanged(lists, speciesMap));
    });
  }

  protected toggleAutoFocus(): void {
    this.playback.toggleAutoFocus();
    // The service has flipped the setting by now, so this emits the new value.
    this.autoFocusToggled.emit(this.playback.config().autoFocus);
  }
}
