import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { NetworkStatus } from '#common/records/enumerations/airtime';
import type { AnyItemDto } from '#common/records/items/any-item';
import { refuse } from '../refusal';
import { type Call, ID, type Route } from '../route';
import type { StoredItem } from '../store/state';
import { requireItem, shareOf } from './access';
import { touch } from './item-changes';
import { pathWords } from './item-kinds';
import { viewItem } from './item-view';

type LongRangeKind = 'collar' | 'trap';

const nouns = { collar: 'collar', trap: 'trap transmitter' };

/** A device that nobody holds goes to whoever knows its communication id. */
function register(call: Call, kind: LongRangeKind): AnyItemDto {
  const { id, name, label, comId, colorRgbCode } = call.body<AnyItemDto>();
  const device = call.store.item(kind, id) ?? refuse(404, `This is not a ${nouns[kind]}: ${id}.`);
  if (shareOf(device, call.email)) refuse(409, `You already registered this ${nouns[kind]}.`);
  if (device.shares.length > 0)
    refuse(403, `Device ${id} belongs to another user. You may request permission from its owner.`);
  if (comId !== device.record.comId)
    refuse(403, `Device ${id} is not yet registered by any user, and its com id is another.`);
  device.shares.push({ email: call.email, role: 'OWNER', label, colorRgbCode });
  device.record.name = name ?? device.record.name;
  touch(device);
  return viewItem(call, kind, device);
}

function managedDevices(call: Call, kind: LongRangeKind): StoredItem[] {
  return call.list<number>().map((id) => requireItem(call, kind, id, 'DEVICE_MANAGER'));
}

/** Iridium switches at once; the other providers take their time. */
function requestStatus(devices: StoredItem[], status: NetworkStatus): void {
  for (const device of devices) {
    const field = device.record.comType === 'IRIDIUM' ? 'networkStatus' : 'airtimeNetworkStatusChangeRequested';
    device.record[field] = status;
    touch(device);
  }
}

function activate(call: Call, kind: LongRangeKind): void {
  const devices = managedDevices(call, kind);
  const unfit = devices.find(({ record }) => record.comType !== 'IRIDIUM' && record.comType !== 'GLOBALSTAR');
  if (unfit) refuse(400, `The airtime of device ${unfit.record.id} cannot be activated.`);
  if (!call.flag('confirmChanges') || !call.flag('confirmAdditionalFee')) {
    refuse(400, 'A one-time activation fee of 30 EUR applies to each device. Monthly service fee: starts today');
  }
  requestStatus(devices, 'ACTIVATED');
}

function deactivate(call: Call, kind: LongRangeKind): void {
  const devices = managedDevices(call, kind);
  if (!call.flag('confirmChanges') || !call.flag('confirmFeeForReactivation')) {
    refuse(400, 'Please confirm the deactivation. A fee applies when a device is reactivated.');
  }
  requestStatus(devices, 'DEACTIVATED');
}

function setColor(call: Call): AnyItemDto {
  const collar = requireItem(call, 'collar', call.id);
  const share = shareOf(collar, call.email);
  if (share) share.colorRgbCode = call.body<{ color?: string }>().color ?? share.colorRgbCode;
  return viewItem(call, 'collar', collar);
}

export const deviceRoutes: Route[] = [
  ...ItemHelpGeneric.register().flatMap((kind): Route[] => {
    const base = `/web/devices/${pathWords[kind]}`;
    return [
      ['POST', base, (call) => register(call, kind)],
      ['POST', `/user/${pathWords[kind]}`, (call) => register(call, kind)],
      ['POST', `${base}/tarvola/activate-devices`, (call) => activate(call, kind)],
      ['POST', `${base}/tarvola/deactivate-devices`, (call) => deactivate(call, kind)],
    ];
  }),
  ['PATCH', `/device-storage/devices/collars/${ID}`, setColor],
];
