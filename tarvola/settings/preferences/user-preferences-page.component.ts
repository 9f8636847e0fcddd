/*
 * Holds the preference tabs and takes their edits to the user's stored preferences. Each new
 * record from `UserService` flows into the forms through an effect; Apply checks the forms of all
 * tabs, sends just the edits, and after success updates the browser's storages. The forwarding
 * settings take their own way through `ForwardingForms`, outside the preferences record. Errors on
 * a tab that is not shown decide where Apply leads the user.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTabsModule } from '@angular/material/tabs';
import { ActivatedRoute } from '@angular/router';
import { LocalStorageService } from '#web/core/storage/local-storage.service';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { dashboardPreferencesKey, UserService } from '#web/items/user/user.service';
import type { EditsConfiguration } from '#web/local/sidebar/drafts/unsaved-changes-question';
import { ScheduleTemplatesComponent } from '#web/remote-commands/templates/schedule-templates/schedule-templates.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { preferredTimezone } from '#web/shared/dates/timezones';
import { ApiTokenComponent } from '../api-keys/api-token/api-token.component';
import { DashboardPreferencesComponent } from './dashboard-preferences/dashboard-preferences.component';
import { DetailPreferencesComponent } from './detail-preferences/detail-preferences.component';
import { hasFilterErrors } from './forms/filter-form';
import { ForwardingForms } from './forms/forwarding-forms';
import { PreferencesForms } from './forms/preferences-forms';
import { MapPreferencesComponent } from './map-preferences/map-preferences.component';
import { MovebankPreferencesComponent } from './movebank-preferences/movebank-preferences.component';
import { updateSessionFiltersForTimezoneChange } from './stored-filter-timezone';
import { TimezonePreferencesComponent } from './timezone-preferences/timezone-preferences.component';

/** The tabs' positions, in the order of the template. */
enum PreferencesPageTabs {
  DASHBOARD_TAB,
  MAP_TAB,
  DETAILS_TAB,
  TIMEZONE_TAB,
  /**
   * The last tab with Apply and Reset. `hasActions` compares positions against it, so a tab placed
   * before it gets those buttons and one placed after it does not.
   */
  MOVEBANK_TAB,
  SCHEDULE_TEMPLATES_TAB,
  API_TOKEN_TAB,
}

/**
 * `ForwardingForms` is provided here, so each page gets its own instance, and unsent forwarding
 * edits go when the page is left.
 */
@Component({
  selector: 'quillmark-user-preferences-page',
  imports: [
    ApiTokenComponent,
    CardComponent,
    DashboardPreferencesComponent,
    DetailPreferencesComponent,
    DialogActionsComponent,
    MapPreferencesComponent,
    MatProgressSpinnerModule,
    MatTabsModule,
    MovebankPreferencesComponent,
    ScheduleTemplatesComponent,
    TimezonePreferencesComponent,
  ],
  host: { '[class.wide]': 'showsTemplates()' },
  providers: [ForwardingForms],
  templateUrl: './user-preferences-page.component.html',
  styleUrl: './user-preferences-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserPreferencesPageComponent implements EditsConfiguration {
  private readonly userService = inject(UserService);
  private readonly localStorageService = inject(LocalStorageService);
  private readonly sessionStorageService = inject(SessionStorageService);
  private readonly forwarding = inject(ForwardingForms);

  /** By name, so that their code still loads with their tab. */
  private readonly templates = viewChild<ScheduleTemplatesComponent>('templates');
  protected readonly forms = new PreferencesForms();
  /**
   * False until the first record has arrived.
   */
  protected readonly isLoaded = computed(() => this.userService.userPreferences() !== undefined);
  protected readonly selectedTabIndex = signal<number>(PreferencesPageTabs.DASHBOARD_TAB);
  protected readonly showsTemplates = computed(
    () => this.selectedTabIndex() === PreferencesPageTabs.SCHEDULE_TEMPLATES_TAB,
  );
  /** The later tabs save each action at once. */
  protected readonly hasActions = computed(() => this.selectedTabIndex() <= PreferencesPageTabs.MOVEBANK_TAB);

  constructor() {
    // The effect should run for a new record alone. Without `untracked`, any signal read inside
    // `takeStored` would become a trigger too, and changing it would feed the record in again.
    effect(() => {
      const preferences = this.userService.latestPreferences();
      if (preferences) untracked(() => this.forms.takeStored(preferences));
    });

    const route = inject(ActivatedRoute);
    // Subscribed rather than read once, so a link followed while the page is already open still
    // leads to Map. Any non-empty value counts. `takeUntilDestroyed` without an argument needs the
    // injection context of the constructor.
    route.queryParamMap.pipe(takeUntilDestroyed()).subscribe((parameters) => {
      if (parameters.get('wasLinkClicked')) this.selectedTabIndex.set(PreferencesPageTabs.MAP_TAB);
    });
    // Read once, after the query parameters have given their first value, so this tab wins if both
    // are set.
    if (route.snapshot.data['initialTab'] === 'api-token') this.selectedTabIndex.set(PreferencesPageTabs.API_TOKEN_TAB);
  }

  /**
   * Asks the schedule templates alone. While their tab has not been rendered there is no component
   * to ask, and the answer is false.
   */
  hasUnsavedConfiguration(): boolean {
    return !!this.templates()?.hasUnsavedChanges();
  }

  /**
   * Puts the latest record back into the forms and resets the forwarding edits, which are not part
   * of that record.
   */
  protected resetPreferences(): void {
    this.setPreferences();
    this.forwarding.reset();
  }

  /**
   * Saves if no tab has errors; otherwise it leads to the first faulty tab, unless the shown one
   * has an error of its own. With errors on Map and Timezone, a user on Dashboard lands on Map,
   * while a user on Timezone stays there.
   */
  protected applyPreferences(): void {
    const { forms } = this;
    const faultyTabs = tabsWithErrors(forms);
    const shown = this.selectedTabIndex();
    // The receiver address is not among the checked tabs, since it does not block saving the
    // preferences. An invalid one only keeps the user on the Movebank tab.
    const hasOwnError =
      faultyTabs.includes(shown) || (shown === PreferencesPageTabs.MOVEBANK_TAB && this.forwarding.esriUrl.invalid);

    if (faultyTabs.length === 0) {
      // Without this check, Apply would send a save even when nothing was edited.
      if (forms.hasFormChanges()) this.saveFormPreferences();
      this.forwarding.applyMovebankUsernameChange();
    } else if (!hasOwnError) {
      this.selectedTabIndex.set(faultyTabs[0]);
    }
    // Material shows a field's error once it is touched, so this brings out errors in fields the
    // user never entered.
    forms.detailPreferencesForm.markAllAsTouched();
    forms.timezonePreferencesForm.markAllAsTouched();
    // Runs whatever the other tabs hold, so the address can be changed while a preference is still
    // faulty.
    this.forwarding.applyEsriUrlChange();
  }

  /**
   * Does nothing before the first record has arrived, as there is nothing to go back to.
   */
  private setPreferences(): void {
    const preferences = this.userService.latestPreferences();
    if (preferences) this.forms.setPreferences(preferences);
  }

  /** Nothing else changes before the save has succeeded. After a failure the forms keep their edits. */
  private saveFormPreferences(): void {
    // The record, the zone comparison and the edit are all taken before the save begins, so they
    // describe the forms as they were at the click. What the user types afterwards belongs to the
    // next save.
    const record = this.forms.getFormUserPreferences();
    const zone = preferredTimezone(record);
    const hasTimezoneChanged = zone !== preferredTimezone(this.userService.latestPreferences());
    const edit = this.forms.edit();
    // Marks the start of the save and returns the callback that is run if it fails.
    const keepEdits = this.forms.beginSave();
    this.userService.updatePreferences(edit).subscribe({
      next: () => {
        // Stores the record from the time of the click. The session's spans are moved only for a
        // new zone, as their bounds depend on nothing else here.
        this.localStorageService.set(dashboardPreferencesKey, record);
        if (hasTimezoneChanged) updateSessionFiltersForTimezoneChange(this.sessionStorageService, zone);
      },
      error: keepEdits,
    });
  }
}

/**
 * The checks stand in tab order, and `applyPreferences` opens the first tab returned, so the order
 * decides where the user lands. With faults in Details and Map the result is Map, then Details.
 */
function tabsWithErrors(forms: PreferencesForms): PreferencesPageTabs[] {
  const checks: [PreferencesPageTabs, boolean][] = [
    [
      PreferencesPageTabs.DASHBOARD_TAB,
      hasFilterErrors(forms.dashboardFilterSettingsForm) || forms.lastReceptionForm.invalid,
    ],
    [PreferencesPageTabs.MAP_TAB, hasFilterErrors(forms.mapPreferencesForm.controls.mapFilters)],
    [PreferencesPageTabs.DETAILS_TAB, forms.detailPreferencesForm.invalid],
    [PreferencesPageTabs.TIMEZONE_TAB, forms.hasUnknownTimezone()],
  ];
  return checks.filter(([, hasErrors]) => hasErrors).map(([tab]) => tab);
}
