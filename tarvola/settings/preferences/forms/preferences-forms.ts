/*
 * Translates the preferences record into form groups and back, and works out what the user has
 * changed. setPreferences fills the forms and then takes a snapshot of the record they yield.
 * edit() compares the current yield with that snapshot, so untouched fields stay out of it.
 * takeStored and beginSave renew the snapshot when a record arrives or a save starts, and use the
 * dirty flags to tell the user's edits from loaded values.
 */
import { type AbstractControl, FormControl, FormGroup, type ValidationErrors, Validators } from '@angular/forms';
import { preferenceDefaults, type UserPreferencesDto } from '#common/records/account/preferences';
import { isTimezone } from '#web/shared/dates/timezones';
import { memberOf } from '#web/shared/objects/member-of';
import { countControl, createFilterForm, dashboardFilter, mapFilter, wholeNumber } from './filter-form';

/**
 * Non-nullable with undefined as its default, so a reset without a value gives undefined and not
 * null.
 */
const optional = <Value>() => new FormControl<Value | undefined>(undefined, { nonNullable: true });
const requiredText = (...rules: (typeof wholeNumber)[]) =>
  new FormControl('', { nonNullable: true, validators: [Validators.required, ...rules] });
/**
 * An empty value passes, because choosing no timezone is allowed.
 */
const knownTimezone = ({ value }: AbstractControl<string | null | undefined>): ValidationErrors | null =>
  value && !isTimezone(value) ? { unknownTimezone: true } : null;
/** Half of one choice and half of another would be nobody's. */
const inseparable: (keyof UserPreferencesDto)[][] = [
  ['acquisitionTimeAfter', 'acquisitionTimeBefore', 'amount', 'unit'],
  ['mapAcquisitionTimeFrom', 'mapAcquisitionTimeTo', 'mapMostRecentAmount', 'mapMostRecentUnit'],
  ['timezoneType', 'timezone'],
];
/**
 * The record stores colours without the hash and the form shows them with it: 'ff0000' becomes
 * '#ff0000', which stays as it is if passed in again. mapRecord removes the hash on the way back.
 */
const withHash = (color = '') => (color.startsWith('#') ? color : `#${color}`);

/** The forms of the tabs that edit the preferences record, and the way from the record and back. */
export class PreferencesForms {
  readonly dashboardFilterSettingsForm = createFilterForm();

  /**
   * Held as text and turned into numbers by dashboardRecord.
   */
  readonly lastReceptionForm = new FormGroup({
    lastReceptionSmallXDays: requiredText(wholeNumber),
    lastReceptionBigXDays: requiredText(wholeNumber),
  });

  readonly mapPreferencesForm = new FormGroup({
    clustering: optional<boolean>(),
    mapSpeciesIconToggle: optional<boolean>(),
    mapLightConditionIconToggle: optional<boolean>(),
    showTracks: optional<boolean>(),
    showMarkers: optional<boolean>(),
    showArrows: optional<boolean>(),
    showScaleBar: optional<boolean>(),
    mapProvider: optional<number>(),
    oldestMarkerIcon: optional<number>(),
    oldestMarkerColor: requiredText(),
    newestMarkerIcon: optional<number>(),
    newestMarkerColor: requiredText(),
    mapFilters: createFilterForm(),
  });

  readonly detailPreferencesForm = new FormGroup({ detailPositionCount: countControl() });

  readonly timezonePreferencesForm = new FormGroup({
    showLmt: optional<boolean>(),
    timezoneType: optional<string>(),
    timezone: new FormControl<string | null | undefined>(undefined, knownTimezone),
  });

  /** What is edited as one: a filter's mode and values belong together. */
  private readonly fields: readonly AbstractControl[] = [
    this.dashboardFilterSettingsForm,
    ...[
      this.lastReceptionForm,
      this.mapPreferencesForm,
      this.detailPreferencesForm,
      this.timezonePreferencesForm,
    ].flatMap(({ controls }) => Object.values(controls)),
  ];
  /**
   * The record last passed to setPreferences. It supplies the id, tells whether showLmt was ever
   * set, and is what a failed save goes back to.
   */
  private stored: UserPreferencesDto = {};
  /**
   * What the forms yield without edits. The stored record would not do for the comparison, because
   * the forms fill in defaults that would then look like changes.
   */
  private unedited: UserPreferencesDto = {};

  /** Drops every edit. */
  setPreferences(preferences: UserPreferencesDto): void {
    // Comes first, because getFormUserPreferences reads the id and showLmt from it at the end of
    // this method.
    this.stored = preferences;
    this.dashboardFilterSettingsForm.reset(dashboardFilter.toForm(preferences));
    // A missing threshold shows its default. An explicit 0 is kept, since ?? replaces only null
    // and undefined.
    this.lastReceptionForm.reset({
      lastReceptionSmallXDays: String(
        preferences.lastReceptionSmallerXDays ?? preferenceDefaults.lastReceptionSmallerXDays,
      ),
      lastReceptionBigXDays: String(
        preferences.lastReceptionBiggerXDays ?? preferenceDefaults.lastReceptionBiggerXDays,
      ),
    });
    this.mapPreferencesForm.reset({
      clustering: preferences.positionsClustering ?? preferenceDefaults.positionsClustering,
      mapSpeciesIconToggle: preferences.mapSpeciesIconToggle ?? preferenceDefaults.mapSpeciesIconToggle,
      mapLightConditionIconToggle: preferences.mapLightConditionIconToggle ?? false,
      showTracks: preferences.showTracks ?? preferenceDefaults.showTracks,
      showMarkers: preferences.showMarkers ?? preferenceDefaults.showMarkers,
      showArrows: preferences.tracksArrows ?? preferenceDefaults.tracksArrows,
      showScaleBar: preferences.scaleBar,
      mapProvider: preferences.mapProvider,
      oldestMarkerIcon: preferences.oldestMarkerIcon,
      oldestMarkerColor: withHash(preferences.oldestMarkerColor),
      newestMarkerIcon: preferences.newestMarkerIcon,
      newestMarkerColor: withHash(preferences.newestMarkerColor),
      mapFilters: mapFilter.toForm(preferences),
    });
    this.detailPreferencesForm.reset({ detailPositionCount: preferences.detailPositionCount });
    // The application shows local times unless told otherwise.
    const { showLmt, timezoneType, timezone } = preferences;
    this.timezonePreferencesForm.reset({ showLmt: showLmt ?? true, timezoneType, timezone });
    // Has to follow the last reset, or values filled in after it would count as edits.
    this.unedited = this.getFormUserPreferences();
  }

  /** A name that is not in use, because local times are off or those of the device, does no harm. */
  hasUnknownTimezone(): boolean {
    const { showLmt, timezoneType, timezone } = this.timezonePreferencesForm.controls;
    return Boolean(showLmt.value) && timezoneType.value === 'custom' && timezone.invalid;
  }

  hasFormChanges(): boolean {
    // Counts keys and not values, so an emptied field, present with undefined, is a change too.
    return Object.keys(this.edit()).length > 0;
  }

  /** What the user has changed. An emptied field is in it without a value. */
  edit(): UserPreferencesDto {
    const edited = this.getFormUserPreferences();
    // Strict comparison is enough because the record holds plain values: the pickers' dates have
    // become text by now.
    const isChanged = (field: string) => memberOf(edited, field) !== memberOf(this.unedited, field);
    const changed = Object.keys(edited).filter(isChanged);
    // One changed member brings in its whole group. If the dashboard's amount goes from 10 to 20,
    // the unit and both dates are sent with it. The amount is then listed twice, which does no
    // harm, as Object.fromEntries keeps one entry for each key.
    const together = inseparable.filter((fields) => fields.some(isChanged)).flat();
    return Object.fromEntries([...changed, ...together].map((field) => [field, memberOf(edited, field)]));
  }

  /** Shows what is stored by now. Only what is being edited stays. */
  takeStored(preferences: UserPreferencesDto): void {
    // The edits must be collected before setPreferences, whose resets overwrite the values and
    // clear the dirty flags. Put back afterwards, they differ from the new snapshot and count as
    // changes again.
    const keepEdits = this.setEditsAside();
    this.setPreferences(preferences);
    keepEdits();
  }

  /** From here on, only what is edited beside the save counts as a change. Answers how to go back if the save fails. */
  beginSave(): () => void {
    const keepEdits = this.setEditsAside();
    // Values stay as they are and just the flags are cleared, so a field that is dirty from now on
    // was edited during the save.
    for (const field of this.fields) field.markAsPristine();
    // The values being saved become the new baseline, so edit() is empty right after this.
    this.unedited = this.getFormUserPreferences();
    // takeStored brings back the stored record but keeps what was edited during the save.
    // keepEdits then restores the older edits, skipping fields that are dirty again. If A was
    // being saved and B was edited meanwhile, both end up as edits; if A itself was edited again,
    // its newer value wins.
    return () => {
      this.takeStored(this.stored);
      keepEdits();
    };
  }

  /**
   * Builds the whole record from the forms, with nulls of cleared fields turned into undefined so
   * that they equal values never set. The form shows an unset showLmt as true, so a true over an
   * unset value is written as unset again, while false is written as false.
   */
  getFormUserPreferences(): UserPreferencesDto {
    const { showLmt, timezoneType, timezone } = this.timezonePreferencesForm.getRawValue();
    return {
      id: this.stored.id,
      ...this.dashboardRecord(),
      ...this.mapRecord(),
      detailPositionCount: this.detailPreferencesForm.getRawValue().detailPositionCount ?? undefined,
      showLmt: showLmt && this.stored.showLmt == null ? this.stored.showLmt : showLmt,
      timezoneType,
      timezone: timezone ?? undefined,
    };
  }

  /** Answers how to put them back, unless a field has been edited anew. */
  private setEditsAside(): () => void {
    // Copies the values now, because the controls are about to be reset. A filter group counts as
    // one field and is copied whole if any control in it is dirty.
    const edits = this.fields.filter(({ dirty }) => dirty).map((field) => ({ field, value: field.getRawValue() }));
    return () => {
      for (const { field, value } of edits) {
        // The field was edited after the copy was taken, and the newer edit must win.
        if (field.dirty) continue;
        field.setValue(value);
        // setValue does not set the flag, and without it the next setEditsAside would lose this
        // edit.
        field.markAsDirty();
      }
    };
  }

  /**
   * The thresholds go from text to numbers. The pattern allows spaces around the digits and Number
   * ignores them, so ' 7 ' becomes 7.
   */
  private dashboardRecord(): UserPreferencesDto {
    const { lastReceptionSmallXDays, lastReceptionBigXDays } = this.lastReceptionForm.getRawValue();
    const filter = dashboardFilter.toRecord(this.dashboardFilterSettingsForm);
    if (!filter) return {};
    return {
      ...filter,
      lastReceptionSmallerXDays: Number(lastReceptionSmallXDays),
      lastReceptionBiggerXDays: Number(lastReceptionBigXDays),
    };
  }

  /**
   * The reverse of the mapping in setPreferences, including the names that differ, such as
   * showArrows and tracksArrows. A new setting has to be added in both places, or its edits would
   * never reach the record.
   */
  private mapRecord(): UserPreferencesDto {
    const map = this.mapPreferencesForm.getRawValue();
    return {
      positionsClustering: map.clustering,
      mapSpeciesIconToggle: map.mapSpeciesIconToggle,
      mapLightConditionIconToggle: map.mapLightConditionIconToggle,
      showTracks: map.showTracks,
      showMarkers: map.showMarkers,
      tracksArrows: map.showArrows,
      scaleBar: map.showScaleBar,
      mapProvider: map.mapProvider,
      oldestMarkerIcon: map.oldestMarkerIcon,
      oldestMarkerColor: map.oldestMarkerColor.replace('#', ''),
      newestMarkerIcon: map.newestMarkerIcon,
      newestMarkerColor: map.newestMarkerColor.replace('#', ''),
      ...mapFilter.toRecord(this.mapPreferencesForm.controls.mapFilters),
    };
  }
}
