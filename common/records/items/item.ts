import type { ShareRole } from '../enumerations/item';
import type { RequestedShareDto, ShareDto } from './share';

/** What animals, devices and groups have in common. */
export interface ItemDto {
  id: number;
  name?: string;
  description?: string;
  /** The signed-in user's personal notes. */
  label?: string;
  /** The signed-in user's role. */
  role?: ShareRole;
  shares?: ShareDto[];
  /** What other users have asked for on this item. */
  requestedShares?: RequestedShareDto[];
}

export interface GroupDto extends ItemDto {
  membersIds?: number[];
}
