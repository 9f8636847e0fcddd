import type { ItemTarget } from '../enumerations/item';

/** The cloud has given its own id to something that was made offline. */
export interface IdMapping {
  kind: ItemTarget | 'deployment';
  offlineId: number;
  onlineId: number;
}
