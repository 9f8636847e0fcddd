/*
 * Compares what several devices hold through a chain of computed signals that begins at the
 * sources a page sets. The configurations of all devices are merged by parameter, which decides
 * the parameters on offer; each device then gets a column of display texts, and the differences
 * are found by comparing those texts. Schedules and fences are compared separately and join in
 * only for the verdict that nothing differs. An effect also copies the devices' entries into the
 * shared parameter store.
 */
import { computed, effect, inject, Injectable, signal } from '@angular/core';
import type {
  ParameterCategoryDto,
  ParameterConfigDto,
  ParameterDataEntry,
  ParameterDto,
  SubsystemDto,
} from '#common/records/catalogue/parameter';
import type { RemoteParameterDto } from '#common/records/schedules/command';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ParameterFormatService } from '#web/parameters/display/parameter-format.service';
import { entriesByParameterId, identityOf } from '#web/parameters/display/parameter-with-data';
import type { CategoryTitle, ShowMode } from '#web/parameters/view/parameter-view-types';
import { scheduleDifferences } from '../model/schedule-differences';

export interface ComparisonCollar {
  id: number;
  label: string;
  schedules: ScheduleDto[];
  virtualFenceConstructionRules: VirtualFenceConstructionRuleDto[];
  parameterDataList: ParameterDataEntry[];
  /** Those of the device's type. */
  availableParameterConfigs: ParameterConfigDto[];
}

export interface ComparisonSources {
  collars: () => readonly ComparisonCollar[];
  parameters: () => readonly ParameterDto[];
  parameterCategories: () => readonly ParameterCategoryDto[];
  parameterSubsystems: () => readonly SubsystemDto[];
}

const NO_VALUE = '—';

/** Compares the parameters and schedules of several devices. Each page provides its own. */
@Injectable()
export class CollarComparisonService {
  private readonly format = inject(ParameterFormatService);
  private readonly store = inject(ParameterDataService);
  /**
   * Until this is set, every list below is empty.
   */
  private readonly sources = signal<ComparisonSources | undefined>(undefined);

  readonly showMode = signal<ShowMode>('differences');
  readonly userOrFactory = signal<'customer' | 'all'>('customer');

  readonly collars = computed(() => this.sources()?.collars() ?? []);
  readonly parameters = computed(() => this.sources()?.parameters() ?? []);
  readonly parameterCategories = computed(() => this.sources()?.parameterCategories() ?? []);
  readonly parameterSubsystems = computed(() => this.sources()?.parameterSubsystems() ?? []);
  readonly selectedCollarIds = computed(() => this.collars().map(({ id }) => id));

  private readonly hasSeveral = computed(() => this.collars().length > 1);

  /** The first device that offers a parameter lends it its configuration. */
  private readonly configsById = computed(() => {
    // Two devices that both offer "remote" give one entry with availableForDevices [1, 2]. The Map
    // keeps the order in which parameters are first met.
    const configs = new Map<string, RemoteParameterDto>();
    for (const { id, availableParameterConfigs } of this.collars()) {
      for (const config of availableParameterConfigs) {
        // The copy gets an array of its own, so the push below does not change the device's
        // configuration.
        const merged: RemoteParameterDto = configs.get(config.parameterId) ?? { ...config, availableForDevices: [] };
        // A device that lists a parameter twice is still counted once.
        if (!merged.availableForDevices.includes(id)) merged.availableForDevices.push(id);
        configs.set(config.parameterId, merged);
      }
    }
    return configs;
  });
  readonly deviceTypeParameterConfigWithAvailableList = computed(() => [...this.configsById().values()]);
  readonly availableParameters = computed(() => this.parameters().filter(({ id }) => this.configsById().has(id)));

  /** By device id, the text that the device shows for each parameter. */
  readonly perCollarValues = computed(
    () => new Map(this.collars().map((collar) => [String(collar.id), this.displayValuesOf(collar)])),
  );

  private readonly differingParameters = computed(() => {
    const columns = [...this.perCollarValues().values()];
    // Texts are compared, not raw data, so values that are formatted alike are equal. Every column
    // covers all available parameters, so a dash against a value is a difference. A single column
    // can never give more than one text.
    return this.availableParameters().filter(({ id }) => new Set(columns.map((values) => values.get(id))).size > 1);
  });
  readonly differingParameterIds = computed(() => new Set(this.differingParameters().map(({ id }) => id)));
  /**
   * The user type narrows only this set; the full set of differences stays as it is when
   * userOrFactory changes.
   */
  readonly visibleDifferingParameterIds = computed(() => {
    const visible = this.differingParameters().filter((parameter) => this.isParameterVisibleForUserType(parameter));
    return new Set(visible.map(({ id }) => id));
  });

  readonly valueOverrideByParameterId = computed(() => {
    // With fewer than two devices the map is empty. Otherwise a key reads like "Device 2".
    const columns = this.hasSeveral() ? [...this.perCollarValues()] : [];
    return new Map(columns.map(([id, values]) => [`Device ${id}`, values]));
  });

  /** Narrowing them by user type is left to the parameter view. */
  readonly displayedParameters = computed(() =>
    this.hasSeveral() && this.showMode() !== 'all' ? this.differingParameters() : this.availableParameters(),
  );

  readonly multiDeviceValuesByScheduleType = computed(() => scheduleDifferences(this.collars()));

  /**
   * Parameters count only when the chosen user type sees them, while schedule differences count
   * for either type.
   */
  readonly hasNoDifferences = computed(
    () =>
      this.hasSeveral() &&
      this.showMode() === 'differences' &&
      this.visibleDifferingParameterIds().size === 0 &&
      this.multiDeviceValuesByScheduleType().size === 0,
  );

  readonly telemetryCategoryTitles = computed(() => {
    const titles: CategoryTitle[] = [{ label: 'Schedules', value: 'GPS' }];
    // One device with a fence is enough for the second title.
    if (this.collars().some(({ virtualFenceConstructionRules }) => virtualFenceConstructionRules.length > 0)) {
      titles.push({ label: 'Virtual Fence Map', value: 'VIRTUAL_FENCE_MAP' });
    }
    return titles;
  });

  readonly telemetryCompareData = computed(() =>
    this.collars().map(({ id, label, schedules }) => ({ id, label, schedules })),
  );

  constructor() {
    // The parameter view takes its rows from the store, so that gets each value from the first device that has it.
    effect(() => {
      // Identity tells a user entry from a factory entry of the same parameter, so both are kept.
      // Of entries with the same identity, the one from the earlier device stays.
      const firstEntries = new Map<string, ParameterDataEntry>();
      for (const entry of this.collars().flatMap(({ parameterDataList }) => parameterDataList)) {
        if (!firstEntries.has(identityOf(entry))) firstEntries.set(identityOf(entry), entry);
      }
      this.store.init([...firstEntries.values()]);
    });
  }

  /**
   * The sources are functions that are called inside computed signals. If they read signals
   * themselves, the comparison follows later changes without another call.
   */
  setDataSources(sources: ComparisonSources): void {
    this.sources.set(sources);
  }

  isParameterVisibleForUserType({ id, write, obsolete, isAvailableAsUserParameter }: ParameterDto): boolean {
    if (this.userOrFactory() === 'all') return true;
    const isUserWritable = Boolean(write && !obsolete && isAvailableAsUserParameter);
    // The access is that of the first device offering the parameter, as the merged configuration
    // keeps it.
    return isUserWritable && this.configsById().get(id)?.userAccess === 'WRITE_REMOTE';
  }

  /**
   * Gives every available parameter an entry, even one that this device lacks, so that the columns
   * can be compared key by key.
   */
  private displayValuesOf({ parameterDataList }: ComparisonCollar): Map<string, string> {
    const entries = entriesByParameterId(parameterDataList);
    return new Map(
      this.availableParameters().map((parameter) => {
        const { user, factory } = entries.get(parameter.id) ?? {};
        // Only null or undefined falls back to the factory value. An empty user value stands and
        // ends up as a dash, because the line below rejects empty texts.
        const data = user?.data ?? factory?.data;
        return [parameter.id, this.format.getFormattedData({ data }, parameter) || data || NO_VALUE];
      }),
    );
  }
}
