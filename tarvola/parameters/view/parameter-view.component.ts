import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  TemplateRef,
  untracked,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type {
  ParameterCategoryDto,
  ParameterConfigDto,
  ParameterDataEntry,
  ParameterDto,
  SubsystemDto,
} from '#common/records/catalogue/parameter';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import { gridColumnsTemplate } from '#web/shared/devices/grid-columns-template';
import { ParameterDataService } from '../display/parameter-data.service';
import { groupParameters, type ParameterItem } from '../display/parameter-groups';
import { entriesByParameterId, type ParameterWithData } from '../display/parameter-with-data';
import { getFormattedVisibilityFlags } from '../display/visibility-flags';
import { ParameterViewHeaderComponent } from './header/parameter-view-header.component';
import { ParameterFilter, type ParameterFilterSettings } from './parameter-filter';
import type {
  BasicOrAdvanced,
  ByParameterId,
  CategoryTitle,
  ColumnWidths,
  CustomCategory,
  ShowMode,
  UserOrFactory,
  ValueOverrides,
} from './parameter-view-types';
import { ParameterValueComponent } from './value/parameter-value.component';
import { shortened } from './value/shortened';

function withMember(set: ReadonlySet<string>, id: string, isMember: boolean): ReadonlySet<string> {
  return new Set(isMember ? [...set, id] : [...set].filter((other) => other !== id));
}

/**
 * A device's parameters by category, with the values of the change store. The tab layout edits them and can hold pages
 * of the host, given as named templates; the accordion is for reading, and can show several devices side by side.
 */
@Component({
  selector: 'quillmark-parameter-view',
  imports: [
    MatButtonModule,
    MatButtonToggleModule,
    MatIconModule,
    MatTooltipModule,
    NgTemplateOutlet,
    ParameterValueComponent,
    ParameterViewHeaderComponent,
  ],
  templateUrl: './parameter-view.component.html',
  styleUrls: ['./parameter-rows.scss', './parameter-tabs.scss', './parameter-accordion.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterViewComponent {
  readonly parameters = input<readonly ParameterDto[] | null>();
  readonly categories = input<readonly ParameterCategoryDto[] | null>();
  readonly subsystems = input<readonly SubsystemDto[] | null>();
  readonly deviceTypeParameterConfigWithAvailableList = input<readonly ParameterConfigDto[] | null>();
  readonly presetPatternParameter = input<ParameterDto | null>();
  /** Each new value starts the selection afresh. */
  readonly componentId = input<unknown>();

  // Which parameters are listed
  readonly userAccess = input<readonly UserAccess[] | null>();
  readonly userOrFactory = input<UserOrFactory | null>();
  /** The edits travel as a remote command, not over a local link or through a terminal. */
  readonly isRemote = input(true, { transform: booleanAttribute });
  readonly basicOrAdvanced = input<BasicOrAdvanced | null>();
  readonly showBasicOrAdvanced = input(false, { transform: booleanAttribute });
  readonly userSubsystemVisibility = input<ParameterFilterSettings['userSubsystemVisibility']>();

  // Rows
  readonly isEditable = input(false, { transform: booleanAttribute });
  readonly showEditButton = input(false, { transform: booleanAttribute });
  readonly showFactory = input(true, { transform: booleanAttribute });
  readonly showOnlyFactoryLabel = input(false, { transform: booleanAttribute });
  readonly showInfo = input(true, { transform: booleanAttribute });
  readonly showReset = input(false, { transform: booleanAttribute });
  /** Shows the values as they were loaded, without edits, marks or badges. */
  readonly hideChangedParameterData = input(false, { transform: booleanAttribute });
  readonly isMaxParametersReached = input(false, { transform: booleanAttribute });
  readonly disabledByParameterId = input<ByParameterId<boolean> | null>();
  readonly warningByParameterId = input<ByParameterId<string> | null>();
  readonly warningTooltipByParameterId = input<ByParameterId<string> | null>();
  readonly errorByParameterId = input<ByParameterId<string> | null>();

  // Several devices
  readonly valueOverrideByParameterId = input<ValueOverrides | null>();
  readonly differingParameterIds = input<ReadonlySet<string> | null>();
  readonly showMode = input<ShowMode>('all');
  readonly columnWidth = input('180px');
  readonly columnWidthByDeviceCount = input<ColumnWidths | null>();

  // Layout
  readonly viewType = input<'tab' | 'accordion'>('accordion');
  readonly categoryTitles = input<readonly CategoryTitle[] | null>();
  readonly customCategoryCounts = input<Partial<Record<CustomCategory, number>> | null>();
  readonly height = input<string | null>();
  readonly isFullScreen = input(false, { transform: booleanAttribute });
  readonly hideScroll = input(false, { transform: booleanAttribute });
  readonly hideTitle = input(false, { transform: booleanAttribute });
  readonly shouldInitiallyExpanded = input(false, { transform: booleanAttribute });

  // The action bar, which is open while `isChanged` is set
  readonly isChanged = input(false, { transform: booleanAttribute });
  readonly isFilled = input(false, { transform: booleanAttribute });
  readonly isBluetoothLost = input(false, { transform: booleanAttribute });
  readonly showSubmit = input(false, { transform: booleanAttribute });
  /** Why the edits cannot be submitted. */
  readonly submitObjection = input<string>();
  readonly showReload = input(false, { transform: booleanAttribute });
  readonly showClear = input(false, { transform: booleanAttribute });

  readonly submitParameter = output<ParameterDataEntry[]>();
  readonly reload = output();
  /** Discarding the edits is up to the host. */
  readonly clear = output();
  readonly basicOrAdvancedChange = output<BasicOrAdvanced>();
  /** A category's id, or a custom category's value. */
  readonly changeCategory = output<string>();

  protected readonly tabTitlesTop = contentChild('tabTitlesTop', { read: TemplateRef });
  protected readonly tabParametersTop = contentChild('tabParametersTop', { read: TemplateRef });
  private readonly gpsCategory = contentChild('gpsCategory', { read: TemplateRef });
  private readonly proximityCategory = contentChild('proximityCategory', { read: TemplateRef });
  private readonly communicationCategory = contentChild('communicationCategory', { read: TemplateRef });
  private readonly beaconCategory = contentChild('beaconCategory', { read: TemplateRef });
  private readonly cameraCategory = contentChild('cameraCategory', { read: TemplateRef });
  private readonly vfCategory = contentChild('vfCategory', { read: TemplateRef });
  private readonly vfMapCategory = contentChild('vfMapCategory', { read: TemplateRef });
  private readonly duvrinGpsCategory = contentChild('duvrinGpsCategory', { read: TemplateRef });
  private readonly dropOffCategory = contentChild('dropOffCategory', { read: TemplateRef });
  /** Serves the custom categories that have no template of their own; it gets the category as its context. */
  protected readonly anyCategory = contentChild('anyCategory', { read: TemplateRef });
  protected readonly customPages = {
    GPS: this.gpsCategory,
    PROXIMITY: this.proximityCategory,
    COMMUNICATION: this.communicationCategory,
    VHF: this.beaconCategory,
    CAMERA: this.cameraCategory,
    VIRTUAL_FENCE: this.vfCategory,
    VIRTUAL_FENCE_MAP: this.vfMapCategory,
    DUVRIN_GPS: this.duvrinGpsCategory,
    DROP_OFF: this.dropOffCategory,
  } satisfies Record<CustomCategory, unknown>;

  protected readonly store = inject(ParameterDataService);

  protected readonly isTabLayout = computed(() => this.viewType() === 'tab');
  private readonly deviceColumns = computed(() => [...(this.valueOverrideByParameterId()?.values() ?? [])]);
  protected readonly gridColumns = computed(() =>
    gridColumnsTemplate(this.deviceColumns().length, this.columnWidth(), this.columnWidthByDeviceCount()),
  );

  private readonly filter = computed(
    () =>
      new ParameterFilter({
        configs: this.deviceTypeParameterConfigWithAvailableList(),
        subsystems: this.subsystems(),
        userSubsystemVisibility: this.userSubsystemVisibility(),
        userAccess: this.userAccess(),
        userOrFactory: this.userOrFactory(),
        basicOrAdvanced: this.basicOrAdvanced(),
        isRemote: this.isRemote(),
      }),
  );
  private readonly shownParameters = computed(() =>
    (this.parameters() ?? []).filter((parameter) => this.filter().shows(parameter)),
  );
  private readonly modes = computed(() => this.filter().modesAmong(this.parameters() ?? []));
  private readonly onlyMode = computed(() => (this.modes().length === 1 ? this.modes()[0] : undefined));
  protected readonly hasModeToggle = computed(() => this.showBasicOrAdvanced() && this.modes().length > 1);

  private readonly changes = computed(() =>
    this.hideChangedParameterData() ? [] : this.store.changedParameterDataList(),
  );
  protected readonly changedIds = computed(() => new Set(this.changes().map(({ parameterId }) => parameterId)));

  /** Why Submit is disabled. */
  protected readonly objection = computed(() =>
    this.isBluetoothLost() ? 'Bluetooth connection lost' : this.submitObjection(),
  );

  protected readonly items = computed(() => {
    const values = this.hideChangedParameterData() ? this.store.parameterDataList : this.store.updatedParameterDataList;
    const entries = entriesByParameterId(values());
    const keepsEmptyRows = this.isEditable() || this.deviceColumns().length > 0;
    const rows = this.shownParameters()
      .map((parameter) => ({ parameter, ...entries.get(parameter.id) }))
      .filter(({ factory, user }) => keepsEmptyRows || factory?.data || user);
    return groupParameters(this.categories() ?? [], rows);
  });
  protected readonly hasItems = computed(() => this.items().length > 0);

  private readonly choice = linkedSignal<unknown, { categoryId?: string; custom?: CustomCategory }>({
    source: this.componentId,
    computation: () => ({}),
  });
  protected readonly selectedItem = computed(
    () => this.items().find(({ category }) => category.id === this.choice().categoryId) ?? this.items().at(0),
  );
  protected readonly selectedCustom = computed(() => {
    const values = (this.categoryTitles() ?? []).map(({ value }) => value);
    return values.find((value) => value === this.choice().custom) ?? (this.hasItems() ? undefined : values.at(0));
  });

  /** Each category followed by its groups. An edit leaves the list as it is, and so keeps what is collapsed. */
  private readonly sectionIds = computed(
    () => this.items().flatMap((item) => [item.category.id, ...item.subCategoriesWithParameters.map(({ id }) => id)]),
    { equal: (first, second) => first.join() === second.join() },
  );
  protected readonly expandedIds = linkedSignal((): ReadonlySet<string> => {
    this.componentId();
    if (this.shouldInitiallyExpanded()) {
      this.valueOverrideByParameterId();
      return new Set(this.sectionIds());
    }
    const firstCategoryAndGroup = this.hasItems() ? untracked(this.sectionIds).slice(0, 2) : [];
    return new Set(firstCategoryAndGroup);
  });

  /** The rows whose editor has been opened by its edit button. */
  protected readonly editedIds = signal<ReadonlySet<string>>(new Set());

  constructor() {
    effect(() => {
      const [mode, onlyMode] = [this.basicOrAdvanced(), this.onlyMode()];
      if (mode && onlyMode && mode !== onlyMode) untracked(() => this.basicOrAdvancedChange.emit(onlyMode));
    });
  }

  protected onClickCategory(categoryId: string): void {
    this.toggle(categoryId);
    this.choice.set({ categoryId });
    this.changeCategory.emit(categoryId);
  }

  protected onClickCustomCategory(custom: CustomCategory): void {
    this.choice.update((choice) => ({ ...choice, custom }));
    this.changeCategory.emit(custom);
  }

  protected toggle(id: string): void {
    this.expandedIds.update((ids) => withMember(ids, id, !ids.has(id)));
  }

  protected onChangeEdit(parameterId: string, isEdit: boolean): void {
    this.editedIds.update((ids) => withMember(ids, parameterId, isEdit));
  }

  protected onChangeParameterData(edit: ParameterDataEntry): void {
    if (this.isTabLayout()) this.store.record(edit);
  }

  protected onResetToFactory(parameterId: string): void {
    this.store.record({ parameterId, isUserData: true });
  }

  /** The button stays interactive while it is disabled, for the sake of its tooltip. */
  protected onSubmitChanges(): void {
    if (!this.objection()) this.submitParameter.emit(this.store.changedParameterDataList());
  }

  protected onReload(): void {
    this.reload.emit();
    this.store.changedParameterDataList.set([]);
    this.editedIds.set(new Set());
  }

  protected changeCountOf({ subCategoriesWithParameters }: ParameterItem): number {
    const rows = subCategoriesWithParameters.flatMap(({ parametersWithData }) => parametersWithData);
    return this.changes().filter(({ parameterId }) => rows.some(({ parameter }) => parameter.id === parameterId))
      .length;
  }

  protected showResetParameter({ parameter, user, factory }: ParameterWithData): boolean {
    return (
      this.showReset() && !this.changedIds().has(parameter.id) && user?.data != null && user.data !== factory?.data
    );
  }

  /** One entry for each value column: a device's own text, or nothing where the store's value is shown. */
  protected columnsOf(parameter: ParameterDto): ({ text: string; tooltip: string } | undefined)[] {
    const overrides = this.deviceColumns().map((column) => column.get(parameter.id));
    const hasOneColumn = this.isTabLayout() || overrides.length === 0;
    return (hasOneColumn ? [overrides.find((value) => value != null)] : overrides).map((value) => {
      if (value == null) return undefined;
      const { text, tooltip } = shortened(getFormattedVisibilityFlags(parameter, value, this.subsystems()) ?? value);
      return { text, tooltip: this.warningTooltipByParameterId()?.get(parameter.id) || tooltip };
    });
  }

  /** Gives the template's untyped context its type. */
  protected typed(rows: ParameterWithData[]): ParameterWithData[] {
    return rows;
  }
}
