/*
 * Maps the name that a column gives for its cell to a function that imports the component class,
 * and, for cells that have one, to the input for the compact flag. Evaluating the table imports
 * none of the components, because the `import()` calls sit inside functions. CellLoaderService
 * calls `load` and remembers the class under the entry object itself. The keys double as the type
 * of permitted names, so adding a key is what makes a new cell available to columns.
 */
import type { Type } from '@angular/core';

/**
 * The entry object serves as a Map key in CellLoaderService, so it has to stay the same object
 * between calls; a fresh copy would be loaded again. `load` may also run a second time after a
 * rejection, because the loader then drops what it stored for the entry.
 */
export interface CellEntry {
  /** Loaded on first use, so a table pays only for its own cells, and a cell may open dialogs that hold tables. */
  load: () => Promise<Type<unknown>>;
  /** The input that receives the table's compact flag. */
  compactInput?: string;
}

/** The components that a column can name. A column's `input` and `output` are typed from the class. */
export const cellRegistry = {
  DatatableCheckboxComponent: {
    // The path is written out as a literal so that the bundler can find the module and split it
    // off. Taking the class from the module by its property lets its type be inferred, which a
    // path or name held in a variable would lose.
    load: async () => (await import('./checkbox/datatable-checkbox.component')).DatatableCheckboxComponent,
    compactInput: 'isCompactMode',
  },
  ColorPickerComponent: {
    load: async () => (await import('#web/shared/inputs/color-picker/color-picker.component')).ColorPickerComponent,
  },

  DataForwardingChipsCellComponent: {
    // `compactInput` is a plain string to the compiler, so it has to be kept equal to the input's
    // name in the class by hand. Here it matches `isCompactModeActivated` in
    // DataForwardingChipsCellComponent.
    load: async () =>
      (await import('./chips/data-forwarding-chips-cell/data-forwarding-chips-cell.component'))
        .DataForwardingChipsCellComponent,
    compactInput: 'isCompactModeActivated',
  },
  GroupChipsCellComponent: {
    load: async () => (await import('./chips/group-chips-cell/group-chips-cell.component')).GroupChipsCellComponent,
    compactInput: 'isCompactModeActivated',
  },
  MemberChipsCellComponent: {
    // There is no `compactInput` here, unlike for the other chip cells in this group. If the class
    // is to receive the flag, its input has to be named here as well.
    load: async () => (await import('./chips/member-chips-cell/member-chips-cell.component')).MemberChipsCellComponent,
  },
  MovebankForwardingChipsCellComponent: {
    load: async () =>
      (await import('./chips/movebank-forwarding-chips-cell/movebank-forwarding-chips-cell.component'))
        .MovebankForwardingChipsCellComponent,
    compactInput: 'isCompactModeActivated',
  },
  NotificationChipsCellComponent: {
    load: async () =>
      (await import('./chips/notification-chips-cell/notification-chips-cell.component'))
        .NotificationChipsCellComponent,
    compactInput: 'isCompactModeActivated',
  },

  DatatableIdsTooltipComponent: {
    load: async () =>
      (await import('./sharing/ids-tooltip/datatable-ids-tooltip.component')).DatatableIdsTooltipComponent,
  },
  DatatableMovebankSwitchComponent: {
    load: async () =>
      (await import('./sharing/movebank-switch/datatable-movebank-switch.component')).DatatableMovebankSwitchComponent,
    compactInput: 'isCompactMode',
  },
  MultiRoleSelectorComponent: {
    // The dispatch test gives this cell a `row` and an `item` function, while it draws the other
    // names without inputs. A further cell that cannot be drawn without inputs needs a similar
    // case there.
    load: async () =>
      (await import('./sharing/multi-role-selector/multi-role-selector.component')).MultiRoleSelectorComponent,
  },
  RoleSelectorComponent: {
    load: async () => (await import('./sharing/role-selector/role-selector.component')).RoleSelectorComponent,
  },
  DatatableUsersCountComponent: {
    load: async () =>
      (await import('./sharing/users-count/datatable-users-count.component')).DatatableUsersCountComponent,
  },

  DatatableAutocompleteInputComponent: {
    load: async () =>
      (await import('./editors/autocomplete-input/datatable-autocomplete-input.component'))
        .DatatableAutocompleteInputComponent,
  },
  DatatableDateWithRelativeWeeksComponent: {
    load: async () =>
      (await import('./editors/date-with-relative-weeks/datatable-date-with-relative-weeks.component'))
        .DatatableDateWithRelativeWeeksComponent,
  },
  DatatableEditCheckboxComponent: {
    load: async () =>
      (await import('./editors/edit-checkbox/datatable-edit-checkbox.component')).DatatableEditCheckboxComponent,
  },
  DatatableGroupsCheckboxComponent: {
    load: async () =>
      (await import('./editors/groups-checkbox/datatable-groups-checkbox.component')).DatatableGroupsCheckboxComponent,
  },
  DatatableInputComponent: {
    load: async () => (await import('./editors/input/datatable-input.component')).DatatableInputComponent,
  },
  DatatableStatusSelectComponent: {
    load: async () =>
      (await import('./editors/status-select/datatable-status-select.component')).DatatableStatusSelectComponent,
  },

  DatatableJsonComponent: {
    load: async () => (await import('./display/json/datatable-json.component')).DatatableJsonComponent,
  },
  DatatableListWithActionsComponent: {
    // The flag's input has three spellings among the cells: `isCompactMode`,
    // `isCompactModeActivated` and `compactMode` here. That is why the entry spells out the name
    // instead of relying on one convention.
    load: async () =>
      (await import('./display/list-with-actions/datatable-list-with-actions.component'))
        .DatatableListWithActionsComponent,
    compactInput: 'compactMode',
  },
  DatatableMultiValuesContentComponent: {
    load: async () =>
      (await import('./display/multi-values-content/datatable-multi-values-content.component'))
        .DatatableMultiValuesContentComponent,
    compactInput: 'isCompactMode',
  },
  DatatableStringWithActionComponent: {
    // The type of this class also reaches the column's handlers: in the dispatch test
    // `cellActionClick` receives the event first and the row second, without any annotation.
    load: async () =>
      (await import('./display/string-with-action/datatable-string-with-action.component'))
        .DatatableStringWithActionComponent,
  },
  DatatableSvgComponent: {
    load: async () => (await import('./display/svg/datatable-svg.component')).DatatableSvgComponent,
  },

  DatatableBeltComponent: {
    // This key is repeated in `componentsThatEmitOnClick`, which is typed as plain strings. After
    // renaming the key, the compiler would not point out the old name there, so both have to
    // change together. The same holds for the other names in that list.
    load: async () => (await import('./devices/belt/datatable-belt.component')).DatatableBeltComponent,
    compactInput: 'isCompactModeActivated',
  },
  DatatableDisabledSubsystemsComponent: {
    load: async () =>
      (await import('./devices/disabled-subsystems/datatable-disabled-subsystems.component'))
        .DatatableDisabledSubsystemsComponent,
    compactInput: 'isCompactModeActivated',
  },
  DatatableDropOffStringComponent: {
    load: async () =>
      (await import('./devices/drop-off-string/datatable-drop-off-string.component')).DatatableDropOffStringComponent,
    compactInput: 'isCompactModeActivated',
  },
  DatatableDropOffComponent: {
    load: async () => (await import('./devices/drop-off/datatable-drop-off.component')).DatatableDropOffComponent,
  },
  DatatableFirmwareComponent: {
    load: async () => (await import('./devices/firmware/datatable-firmware.component')).DatatableFirmwareComponent,
  },

  DatatableParameterComponent: {
    load: async () => (await import('./devices/parameter/datatable-parameter.component')).DatatableParameterComponent,
    compactInput: 'isCompactMode',
  },
  ParameterValueComponent: {
    load: async () => (await import('#web/parameters/view/value/parameter-value.component')).ParameterValueComponent,
  },

  DatatableCommandContentComponent: {
    load: async () =>
      (await import('./commands/command-content/datatable-command-content.component')).DatatableCommandContentComponent,
    compactInput: 'isCompactMode',
  },
  DatatableSchedulesComponent: {
    load: async () => (await import('./commands/schedules/datatable-schedules.component')).DatatableSchedulesComponent,
    compactInput: 'isCompactMode',
  },

  DatatableRmaDescriptionComponent: {
    load: async () =>
      (await import('./returns/rma-description/datatable-rma-description.component')).DatatableRmaDescriptionComponent,
  },
  DatatableRmaDeviceSelectorComponent: {
    load: async () =>
      (await import('./returns/rma-device-selector/datatable-rma-device-selector.component'))
        .DatatableRmaDeviceSelectorComponent,
  },
} satisfies Record<string, CellEntry>;

/**
 * The union of names survives because the table is checked with `satisfies`. Annotating it as
 * `Record<string, CellEntry>` instead would widen this type to `string`, and a misspelt cell name
 * in a column would compile.
 */
export type DatatableCellComponentName = keyof typeof cellRegistry;

/** A click on one of these cells also counts as a click on its row. */
export const componentsThatEmitOnClick: readonly string[] = [
  'DatatableBeltComponent',
  'DatatableDropOffComponent',
  'DatatableDropOffStringComponent',
  'DatatableCommandContentComponent',
  'DatatableMultiValuesContentComponent',
  'DatatableFirmwareComponent',
  'DatatableListWithActionsComponent',
];

/** The one cell that the body wires to the selection by itself. */
export const checkboxCellName = 'DatatableCheckboxComponent';
