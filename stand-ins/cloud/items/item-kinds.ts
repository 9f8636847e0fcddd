import type { DeviceTarget } from '#common/channel/item-help-generic';
import type { DeviceClassWithOwnIdPool } from '#common/records/enumerations/catalogue';
import type { ItemTarget } from '#common/records/enumerations/item';

export const pathWords: Record<ItemTarget, string> = {
  animal: 'animals',
  collar: 'collars',
  trap: 'traps',
  dropOff: 'drop-offs',
  externalSensor: 'external-sensors',
  camera: 'cameras',
  configurationDevice: 'configuration-devices',
  dataLogger: 'data-loggers',
  kx9Sensor: 'kx9-sensors',
  animalGroup: 'animals/groups',
  collarGroup: 'collars/groups',
  trapGroup: 'traps/groups',
};

export const kindOfIdPool: Record<DeviceClassWithOwnIdPool, DeviceTarget> = {
  COLLAR: 'collar',
  TRAP_TRANSMITTER: 'trap',
  DROP_OFF: 'dropOff',
  EXTERNAL_SENSOR: 'externalSensor',
  CAMERA: 'camera',
  CONFIGURATION_DEVICE: 'configurationDevice',
  DATA_LOGGER: 'dataLogger',
  KX9_SENSOR: 'kx9Sensor',
};
