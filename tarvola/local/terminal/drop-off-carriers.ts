/*
 * Looks up which collar carries a drop-off, and whether inside or outside, from the ids stored on
 * the collars.
 */
import type { CollarDto } from '#common/records/items/device';

export interface DropOffCarrier {
  collar: CollarDto;
  type: 'Internal' | 'External';
}

/** By drop-off id, the collar that carries it. */
export function dropOffCarriers(collars: readonly CollarDto[]): Map<number, DropOffCarrier> {
  const carriers = new Map<number, DropOffCarrier>();
  for (const collar of collars) {
    // Missing or zero ids are skipped. If two collars name the same drop-off, the later one in the
    // list replaces the earlier.
    if (collar.internalDropOffId) carriers.set(collar.internalDropOffId, { collar, type: 'Internal' });
    if (collar.externalDropOffId) carriers.set(collar.externalDropOffId, { collar, type: 'External' });
  }
  return carriers;
}
