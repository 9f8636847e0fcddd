import type { CollarDto, DropOffDto } from '#common/records/items/device';
import { isAtLeastDeviceManager } from '#web/items/shares/role-tests';

const mounts = {
  INTERNAL: { slot: 'internalDropOffId', lackingIn: ['Fernway', 'Orbeth Fernway', 'Orbeth Larch'] },
  EXTERNAL: { slot: 'externalDropOffId', lackingIn: ['Duvrin'] },
} as const;

/** Whether the user may attach the drop-off to this collar, and the collar has a free place for its type. */
export function suitsDropOff(collar: CollarDto, { type }: DropOffDto): boolean {
  const mount = type && mounts[type];
  if (!mount || !isAtLeastDeviceManager(collar.role) || collar[mount.slot]) return false;
  return mount.lackingIn.every((name) => name !== collar.deviceTypeCustomerName);
}
