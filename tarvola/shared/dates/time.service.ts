/*
 * Derives the display zone and the local-time switch from preferences that another part of the
 * application supplies as a signal.
 */
import { computed, Injectable, signal, type Signal } from '@angular/core';
import { localTimeText, preferredTimezone, type TimezonePreferences } from './timezones';

type PreferencesSource = Signal<(TimezonePreferences & { showLmt?: boolean | null }) | null | undefined>;

/** The zone in which the signed-in user sees local times. */
@Injectable({ providedIn: 'root' })
export class TimeService {
  /**
   * Holds the signal itself, not its value, so later changes of the preferences come through
   * without another call. Until it is set, the browser's zone applies and local time is shown.
   */
  private readonly source = signal<PreferencesSource | undefined>(undefined);

  readonly userPreferences = computed(() => this.source()?.());
  readonly localTimeZone = computed(() => preferredTimezone(this.userPreferences()));
  readonly shouldShowLocalTime = computed(() => this.userPreferences()?.showLmt ?? true);

  setUserPreferences(source: PreferencesSource): void {
    this.source.set(source);
  }

  convertToLocalTime(instant: string): string {
    return localTimeText(instant, this.localTimeZone());
  }
}
