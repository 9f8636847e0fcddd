export type FilterPage = 'COLLARS' | 'ANIMALS';

export interface StoredFilterInputDto {
  name: string;
  /** The selected values by column name. */
  filter: Record<string, unknown>;
  showOnDashboard?: boolean;
  /** The filter is applied when its page opens. */
  defaultFilter?: boolean;
}

export interface StoredFilterDto extends StoredFilterInputDto {
  id: number;
  /** The cloud lists filters page by page and leaves this out; the shell's client fills it in. */
  filterPage?: FilterPage;
}
