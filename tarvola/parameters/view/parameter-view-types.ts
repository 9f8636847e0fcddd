/** A page of the tab layout whose content the host supplies. */
export type CustomCategory =
  | 'GPS'
  | 'PROXIMITY'
  | 'COMMUNICATION'
  | 'VHF'
  | 'CAMERA'
  | 'VIRTUAL_FENCE'
  | 'VIRTUAL_FENCE_MAP'
  | 'DUVRIN_GPS'
  | 'DROP_OFF';

export interface CategoryTitle {
  label: string;
  value: CustomCategory;
}

export type BasicOrAdvanced = 'basic' | 'advanced';
export type UserOrFactory = 'all' | 'allFactory' | 'allUser' | 'customer';
export type ShowMode = 'all' | 'differences';

export type ByParameterId<Value> = ReadonlyMap<string, Value | undefined>;

/** The columns of several devices: by column title, the text to show for each parameter. */
export type ValueOverrides = ReadonlyMap<string, ByParameterId<string>>;

/** The column width for up to so many devices. */
export type ColumnWidths = Readonly<Record<number, string | undefined>>;
