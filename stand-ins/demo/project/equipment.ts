/*
 * Adds the devices that accompany the collars: drop-offs, traps, cameras, sensors and the like. A
 * table ties each piece to a collar, and addEquipment keeps just the pieces whose collar is
 * already in the store, so it has to run after the collars are added. Activated traps also get a
 * history of status events. Two unregistered devices are added in the end, whatever the project's
 * size.
 */
import type { DeviceTarget } from '#common/channel/item-help-generic';
import type { TrapEventDto } from '#common/records/events/event';
import type { DeviceItemDto } from '#common/records/items/device';
import { buildDevice, type DeviceOrder } from '../devices';
import { DAY, DEVICE_EPOCH, HOUR, iso, SECOND, startOfDay } from '../time';
import { type Scene, sharesFor } from './scene';

/**
 * The optional fields are laid over the built device and win over its values.
 */
type Piece = [kind: DeviceTarget, order: DeviceOrder, fields?: Partial<DeviceItemDto>];

/** With a collar's id: part of the project only when that collar is. */
function equipment(now: number): [collarId: number, ...Piece][] {
  // The release time is counted in seconds from DEVICE_EPOCH and falls six hours after the start
  // of the day that lies the given number of days ahead.
  const releaseIn = (days: number) => ({
    '16:3': 1,
    '16:4': (startOfDay(now) + days * DAY + 6 * HOUR - DEVICE_EPOCH) / SECOND,
  });
  // The collar's id is used twice: in front it decides whether the piece is included, and in the
  // fields it attaches the drop-off to the collar. 61002 has just the former, so it is present but
  // unattached. Naming a type in the order replaces the UHF default and also makes the drop-off
  // external.
  const dropOff = (id: number, collarId: number, order: Partial<DeviceOrder> = {}): [number, ...Piece] => [
    collarId,
    'dropOff',
    { id, type: 'Drop-Off UHF', ...order },
    { type: order.type ? 'EXTERNAL' : 'INTERNAL', collarId },
  ];
  const external = 'External Drop-Off UHF';
  return [
    dropOff(61001, 41001, { user: releaseIn(120) }),
    [41001, 'dropOff', { id: 61002, type: external }, { type: 'EXTERNAL' }],
    dropOff(61003, 41007, { user: releaseIn(200) }),
    dropOff(61004, 41011, { type: external, user: releaseIn(35) }),
    dropOff(61005, 41013, { factory: { '16:6': 0 } }),
    dropOff(61006, 41023),
    [41002, 'dropOff', { id: 61007, type: 'Drop-Off BLE' }, { type: 'INTERNAL', collarId: 41002 }],
    [41001, 'trap', { id: 51001, type: 'Trap Transmitter 3 Iridium' }, { name: 'Lynx box trap, Lusen' }],
    [41001, 'trap', { id: 51002, type: 'Trap Transmitter 5 Globalstar' }, { name: 'Boar corral, south meadow' }],
    [41007, 'trap', { id: 51003, type: 'Trap Transmitter 3 Iridium' }, { name: 'Roe deer trap, mill creek' }],
    [
      41007,
      'trap',
      { id: 51004, type: 'Trap Transmitter 5 Globalstar' },
      { name: 'Spare transmitter', networkStatus: 'DEACTIVATED' },
    ],
    [41001, 'camera', { id: 3019, type: 'Orbeth Hazel' }],
    [41008, 'camera', { id: 2084, type: 'Orbeth Camera V2 Foxeer' }],
    [41001, 'externalSensor', { id: 7101, type: 'Vaginal Implant' }],
    [41007, 'externalSensor', { id: 7102, type: 'Vaginal Implant' }],
    [41001, 'externalSensor', { id: 7201, type: 'Mortality Implant' }],
    [41001, 'externalSensor', { id: 7301, type: 'Quennet Tag' }],
    [41001, 'configurationDevice', { id: 901, type: 'Handheld Terminal' }],
    [41001, 'dataLogger', { id: 8001, type: 'Orbeth Kinetic' }],
    [41001, 'kx9Sensor', { id: 9001, type: 'KX9 Trap Sensor' }],
  ];
}

/** Two status messages a day. Trap 51001 has just been sprung. */
function trapEvents({ now, historyDays }: Scene, { id, comType }: DeviceItemDto): TrapEventDto[] {
  // At most 80 messages, for 40 days.
  const count = 2 * Math.min(historyDays, 40);
  return Array.from({ length: count }, (_, index) => {
    const left = count - 1 - index;
    // Shifts the pattern by trap. For 51001 it hits left 0, 23, 46 and so on, which makes its
    // newest message a triggered one; for 51002 it hits 18, 41 and 64.
    const triggered = (left + (id - 51001) * 5) % 23 === 0;
    // Starts from the last full hour and goes back one hour for 51001, two for 51002, so the traps
    // don't report at once and no message lies in the future.
    const time = iso(now - (now % HOUR) - (id % 10) * HOUR - left * 12 * HOUR);
    // The lifetime shrinks by half a day per message, down to 400 half days or 17,280,000 seconds
    // in the newest.
    return {
      idDevice: id,
      acquisitionTime: time,
      scts: time,
      originCode: comType === 'IRIDIUM' ? 'IRIDIUM' : 'GLOBALSTAR',
      sequenceNumber: index + 1,
      triggered,
      timeSinceTrigger: triggered ? 420 : 0,
      remainingLifetime: ((400 + left) * 12 * HOUR) / SECOND,
    };
  });
}

export function addEquipment(scene: Scene): void {
  const { store, now } = scene;
  for (const [collarId, kind, order, fields] of equipment(now)) {
    // The small project has no 41007, for instance, and so gets neither its traps nor its
    // drop-off.
    if (!store.item('collar', collarId)) continue;
    const device = { ...buildDevice(order, now), ...fields };
    store.addItem(kind, device, sharesFor());
    // Tested on the merged device, because the fields may switch a trap off: 51004 is stored but
    // has no events.
    if (kind === 'trap' && device.networkStatus === 'ACTIVATED') store.events.add('Trap', trapEvents(scene, device));
  }
  // Shipped, and waiting for somebody to register them.
  store.addItem('collar', buildDevice({ id: 41090, type: 'Orbeth Alder Iridium' }, now), []);
  // The empty list of shares leaves the device without an owner.
  store.addItem('trap', buildDevice({ id: 51090, type: 'Trap Transmitter 3 Iridium' }, now), []);
}
