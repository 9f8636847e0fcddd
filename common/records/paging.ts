export type OrderDirection = 'asc' | 'desc' | 'ASC' | 'DESC';

export interface PageRequest {
  /** Counted from 0. */
  page?: number;
  /** The page size; 0 asks for every record. */
  count?: number;
  orderBy?: string;
  orderDirection?: OrderDirection;
}
