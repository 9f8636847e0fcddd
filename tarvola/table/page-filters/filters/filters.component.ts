/*
 * Turns a page's filter controls into event requests. On start the panel looks for a state in the
 * session, then in the preferences, then in the initial count, and patches it into one form that
 * its slots share. Applying stores the form's value and emits the request built from it. A
 * download window left for the page is patched in the same way, but is applied without asking for
 * storage.
 */
import { NgComponentOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  type OnInit,
  output,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { debounceTime } from 'rxjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { RoadService } from '#web/core/bridge/road.service';
import { MobileService } from '#web/core/services/mobile.service';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import type { FilterItem } from '../../filter-controls/filter-item';
import { DownloadTsService } from '../download-ts.service';
import { buildEventRequest } from '../request/build-event-request';
import type { EventFilterRequest, PageFilterState } from '../request/page-filter-state';
import { createFilterForm } from './filter-form';
import { type FilterSlot, filterSlots } from './filter-slots';
import { preferredDashboardFilters, preferredMapFilters } from './preferred-filters';

/**
 * On these pages changes apply by themselves, and the form is neither stored nor restored unless
 * the mobile service is on.
 */
const itemListPages = ['collars-page', 'animals-page'];
/**
 * Milliseconds without a change before an item list page applies, so that a burst of typing gives
 * one request.
 */
const quietTime = 300;

/** The panel of page filters. It keeps its form for the session, per page, and emits a request on every apply. */
@Component({
  selector: 'quillmark-filters',
  imports: [MatButtonModule, MatIconModule, NgComponentOutlet, ReactiveFormsModule],
  templateUrl: './filters.component.html',
  styleUrl: './filters.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FiltersComponent implements OnInit {
  /**
   * Chooses the storage key, the preferences that count and the download window to take.
   */
  readonly pageName = input<string>();
  /** Names of `filterSlots`; others are ignored. */
  readonly filtersToDisplay = input<readonly string[]>();
  /** Read once, at the start, and only while the session holds no form. */
  readonly userPreferences = input<UserPreferencesDto | null>();
  /**
   * Dashboard preferences are used only when this is true and the page name is `dashboard` as
   * well.
   */
  readonly isDashboardPage = input<boolean>();
  /**
   * Without a stored form or preferences, a count such as 20 opens the panel with the last 20
   * records, while 0 or null starts nothing. With a stored form, it only decides whether the
   * last-X filter is on when that form does not say.
   */
  readonly initialLastXRecordsValue = input<number | null>();
  /** The options of the species and device-type filters. */
  readonly itemList = input<readonly FilterItem[]>([]);
  readonly groupsList = input<readonly string[]>();
  readonly isLocalTimeFilterVisible = input(true);

  readonly filterValuesSaved = output<EventFilterRequest>();

  private readonly sessionStorageService = inject(SessionStorageService);
  private readonly mobileService = inject(MobileService);
  private readonly downloadTsService = inject(DownloadTsService);
  private readonly isDesktop = inject(RoadService).isDesktop;

  protected readonly form = createFilterForm();
  /**
   * A signal, so that `slots` is computed again when the local switch changes, including when a
   * patch or a reset changes it.
   */
  private readonly isLocalOn = toSignal(this.form.controls['onlyLocalData']!.valueChanges, { initialValue: false });

  /** These pages have no buttons: every change applies by itself. */
  protected readonly isItemListPage = computed(() => itemListPages.includes(this.pageName() ?? ''));
  /**
   * One key per page: `map` is kept under `filters-form-map`.
   */
  private readonly storageKey = computed(() => `filters-form-${this.pageName()}`);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Lists the filters to draw in the order of `filterSlots`. A slot that drops out leaves its
   * values in the form, because the form does not depend on this list.
   */
  protected readonly slots = computed(() => {
    // While no groups are given, the options stay undefined. A list such as `['A']` becomes
    // `Without group` followed by `A`.
    const groups = this.groupsList();
    const hostItems = {
      itemList: this.itemList(),
      groupsList: groups && ['Without group', ...groups].map((name) => ({ item: name, label: name })),
    };
    const shared = {
      filtersForm: this.form,
      pageName: this.pageName(),
      isLocalTimeFilterVisible: this.isLocalTimeFilterVisible(),
    };
    // A slot's own inputs are spread after the shared ones, so they win where names clash.
    return Object.entries<FilterSlot>(filterSlots)
      .filter(([name]) => this.filtersToDisplay()?.includes(name))
      .filter(([, { desktopOnly, localOnly }]) => (!desktopOnly || this.isDesktop) && (!localOnly || this.isLocalOn()))
      .map(([name, slot]) => ({
        name,
        component: slot.component,
        inputs: {
          ...shared,
          ...slot.inputs,
          ...(slot.hostItems && { availableFilterItems: hostItems[slot.hostItems] }),
        },
      }));
  });

  constructor() {
    // Only the page name may run this again. Applying reads other signals, such as the filters to
    // display, and without `untracked` a change in those would trigger it too.
    effect(() => {
      const pageName = this.pageName();
      if (pageName) untracked(() => this.takeDownloadWindow(pageName));
    });
  }

  ngOnInit(): void {
    const state = this.isItemListPage() && !this.mobileService.isOn() ? undefined : this.initialState();
    // An empty state counts as a start and sends a request without filters; only undefined sends
    // nothing.
    if (state) {
      this.form.patchValue(state);
      this.apply();
    }
    // The subscription comes after the patch above, so the starting state is not applied a second
    // time.
    if (this.isItemListPage()) {
      this.form.valueChanges
        .pipe(debounceTime(quietTime), takeUntilDestroyed(this.destroyRef))
        .subscribe(() => this.apply());
    }
  }

  protected onApply(): void {
    this.apply();
  }

  protected onReset(): void {
    this.form.reset();
    // Storing the cleared form keeps the next visit from going back to the preferences.
    this.apply();
  }

  private apply(store = true): void {
    const state: PageFilterState = this.form.value;
    // While the mobile service is on, the form is stored in every case, whatever `store` says.
    if ((store && !this.isItemListPage()) || this.mobileService.isOn())
      this.sessionStorageService.set(this.storageKey(), state);
    // Having `mapFixType` on display is enough for the request to carry a fix type mode, even
    // while that filter is off.
    this.filterValuesSaved.emit(
      buildEventRequest(state, { includeFixTypeMode: this.filtersToDisplay()?.includes('mapFixType') }),
    );
  }

  /** Nothing when there is nothing to start from, or when the stored text is unreadable. */
  private initialState(): PageFilterState | undefined {
    const stored = this.sessionStorageService.getParsed<PageFilterState>(this.storageKey());
    const count = this.initialLastXRecordsValue();
    // Undefined and null differ here: undefined ends the search, while null moves on to the
    // preferences.
    if (stored === undefined) return undefined;
    if (stored) {
      // Nulls are dropped so that they cannot override the default below. With a count of 20, a
      // stored null switch ends up on, while a stored false stays off.
      const kept = Object.fromEntries(Object.entries(stored).filter(([, value]) => value !== null));
      return { lastXRecordsFilterEnabled: count != null, ...kept };
    }
    const preferences = this.userPreferences();
    // Preferences end the search even when they yield an empty state, so the initial count is then
    // ignored.
    if (preferences) return this.preferredState(preferences);
    return count ? { lastXRecordsFilterEnabled: true, lastXRecords: String(count) } : undefined;
  }

  private preferredState(preferences: UserPreferencesDto): PageFilterState {
    if (this.isDashboardPage() && this.pageName() === 'dashboard') return preferredDashboardFilters(preferences);
    return this.pageName() === 'map' ? preferredMapFilters(preferences) : {};
  }

  private takeDownloadWindow(pageName: string): void {
    const hours = this.downloadTsService.get(pageName);
    // No window, or one of zero hours, leaves the form untouched.
    if (!hours) return;
    // The patch leaves the other filters as they are. With 24 hours, the request covers recent
    // downloads, local data only, with system logs shown.
    this.form.patchValue({
      dtsFilterEnabled: true,
      dtsMode: 'recent',
      dtsRecentUnit: 'h',
      dtsRecentValue: hours,
      onlyLocalData: true,
      showSystemLog: true,
    } satisfies PageFilterState);
    // Not asking for storage keeps the window from returning on the next visit.
    this.apply(false);
  }
}
