import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  effect,
  inject,
  input,
  output,
  signal,
  TemplateRef,
  untracked,
} from '@angular/core';
import type {
  ParameterCategoryDto,
  ParameterConfigDto,
  ParameterDataEntry,
  ParameterDto,
  SubsystemDto,
} from '#common/records/catalogue/parameter';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import { ParameterDataService } from '../display/parameter-data.service';
import { groupParameters } from '../display/parameter-groups';
import { entriesByParameterId } from '../display/parameter-with-data';
import { findParameter } from '../display/well-known-parameters';
import { ParameterAccordionComponent } from './accordion/parameter-accordion.component';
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
import { ParameterTabsComponent } from './tabs/parameter-tabs.component';

/**
 * A device's parameters by category, with the values of the change store. It decides which are listed; one of its two
 * layouts shows them. The tabs edit them and can hold pages of the host, given as named templates; the accordion is for
 * reading, and can show several devices side by side.
 */
@Component({
  selector: 'quillmark-parameter-view',
  imports: [ParameterAccordionComponent, ParameterTabsComponent],
  templateUrl: './parameter-view.component.html',
  styles: ':host { display: block; min-width: 0; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterViewComponent {
  readonly parameters = input<readonly ParameterDto[] | null>();
  readonly categories = input<readonly ParameterCategoryDto[] | null>();
  readonly subsystems = input<readonly SubsystemDto[] | null>();
  readonly deviceTypeParameterConfigWithAvailableList = input<readonly ParameterConfigDto[] | null>();
  /** Its coding names the pulse types. A host has to give it if it is not among the parameters. */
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
  readonly disabledByParameterId = input<ByParameterId<boolean> | null>();
  readonly warningByParameterId = input<ByParameterId<string> | null>();
  readonly warningTooltipByParameterId = input<ByParameterId<string> | null>();
  readonly errorByParameterId = input<ByParameterId<string> | null>();
  /** The values of several devices. */
  readonly valueOverrideByParameterId = input<ValueOverrides | null>();
  readonly differingParameterIds = input<ReadonlySet<string> | null>();
  readonly showMode = input<ShowMode>('all');

  readonly viewType = input<'tab' | 'accordion'>('accordion');

  // Only the accordion reads these
  /** On a phone, the names and the values share what width there is. */
  readonly columnWidth = input('minmax(0, 180px)');
  readonly columnWidthByDeviceCount = input<ColumnWidths | null>();
  readonly isFullScreen = input(false, { transform: booleanAttribute });
  readonly hideScroll = input(false, { transform: booleanAttribute });
  readonly hideTitle = input(false, { transform: booleanAttribute });
  readonly shouldInitiallyExpanded = input(false, { transform: booleanAttribute });

  // Only the tabs read these
  /** What is edited. Another owner gets new editors, so that nothing half-entered passes on to it. */
  readonly owner = input<unknown>();
  readonly categoryTitles = input<readonly CategoryTitle[] | null>();
  readonly customCategoryCounts = input<Partial<Record<CustomCategory, number>> | null>();
  readonly height = input<string | null>();
  readonly isMaxParametersReached = input(false, { transform: booleanAttribute });
  /** Opens the action bar, which has the controls below. */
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

  readonly tabTitlesTop = contentChild('tabTitlesTop', { read: TemplateRef });
  readonly tabParametersTop = contentChild('tabParametersTop', { read: TemplateRef });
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
  private readonly anyCategory = contentChild('anyCategory', { read: TemplateRef });
  private readonly customPages = {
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

  private readonly store = inject(ParameterDataService);

  readonly presetPattern = computed(
    () => this.presetPatternParameter() ?? findParameter(this.parameters(), 'presetPattern'),
  );

  readonly deviceColumns = computed(() => [...(this.valueOverrideByParameterId()?.values() ?? [])]);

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
  readonly hasModeToggle = computed(() => this.showBasicOrAdvanced() && this.modes().length > 1);

  readonly changes = computed(() => (this.hideChangedParameterData() ? [] : this.store.changedParameterDataList()));
  readonly changedIds = computed(() => new Set(this.changes().map(({ parameterId }) => parameterId)));

  readonly items = computed(() => {
    const values = this.hideChangedParameterData() ? this.store.parameterDataList : this.store.updatedParameterDataList;
    const entries = entriesByParameterId(values());
    const keepsEmptyRows = this.isEditable() || this.deviceColumns().length > 0;
    const rows = this.shownParameters()
      .map((parameter) => ({ parameter, ...entries.get(parameter.id) }))
      .filter(({ factory, user }) => keepsEmptyRows || factory?.data || user);
    return groupParameters(this.categories() ?? [], rows);
  });
  readonly hasItems = computed(() => this.items().length > 0);

  /** The rows whose editor has been opened by its edit button. */
  readonly editedIds = signal<ReadonlySet<string>>(new Set());

  constructor() {
    effect(() => {
      const [mode, onlyMode] = [this.basicOrAdvanced(), this.onlyMode()];
      if (mode && onlyMode && mode !== onlyMode) untracked(() => this.basicOrAdvancedChange.emit(onlyMode));
    });
  }

  pageOf(custom: CustomCategory): TemplateRef<unknown> | undefined {
    return this.customPages[custom]() ?? this.anyCategory();
  }

  onChangeEdit(parameterId: string, isEdit: boolean): void {
    const id = new Set([parameterId]);
    this.editedIds.update((ids) => (isEdit ? ids.union(id) : ids.difference(id)));
  }
}
