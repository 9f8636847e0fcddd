import { Injectable } from '@angular/core';
import { apiClass } from '../frame/api-class';
import { post } from '../frame/operation';
import { body, flag, idsBody } from '../frame/parameters';
import { deviceOperations, longRangeDeviceOperations } from './device-operations';
import { dsAdminPackage } from './package';

@Injectable({ providedIn: 'root' })
export class Collars extends apiClass(dsAdminPackage, {
  ...longRangeDeviceOperations('/devices/collars', { record: 'collarDto', request: 'collarRequestDto' }),
  getCamerasByCollarIds: post('/devices/collars/get-cameras-by-collar-ids', [idsBody()]),
  getCollarIdsByCameraIds: post('/devices/collars/get-ids-by-camera-ids', [idsBody()]),
  getCollarIdsByDropOffIds: post('/devices/collars/get-ids-by-drop-off-ids', [idsBody()]),
  getCollarIdsByExternalSensorIds: post('/devices/collars/get-ids-by-external-sensor-ids', [idsBody()]),
  getRemoteDeviceCommandsByDeviceIds: post('/devices/collars/get-remote-device-commands', [idsBody()]),
  getRemoteParametersByDeviceIds: post('/devices/collars/get-remote-parameters', [idsBody(), flag('factoryAccess')]),
  getRemoteSchedulesByDeviceIds: post('/devices/collars/get-remote-schedules', [idsBody()]),
  testSetDevicePropertiesBasedOnParameterDataList: post(
    '/devices/collars/test-set-device-properties-based-on-parameter-data-list',
    [body('collarDto')],
  ),
}) {}

@Injectable({ providedIn: 'root' })
export class Traps extends apiClass(dsAdminPackage, {
  ...longRangeDeviceOperations('/devices/traps', { record: 'trapDto', request: 'longRangeDeviceRequestDto' }),
  getIdsByKX9SensorIds: post('/devices/traps/get-ids-by-kx9-sensor-ids', [idsBody()]),
}) {}

@Injectable({ providedIn: 'root' })
export class DropOffs extends apiClass(dsAdminPackage, {
  ...deviceOperations('/devices/drop-offs', { record: 'dropOffDto' }),
  checkKeys: post('/devices/drop-offs/check-keys', [body('checkKey')]),
  getKeys: post('/devices/drop-offs/generate-keys', [body('requestBody')]),
}) {}

@Injectable({ providedIn: 'root' })
export class Cameras extends apiClass(dsAdminPackage, deviceOperations('/devices/cameras', { record: 'cameraDto' })) {}

@Injectable({ providedIn: 'root' })
export class ConfigurationDevices extends apiClass(
  dsAdminPackage,
  deviceOperations('/devices/configuration-devices', { record: 'configurationDeviceDto' }),
) {}

@Injectable({ providedIn: 'root' })
export class DataLoggers extends apiClass(
  dsAdminPackage,
  deviceOperations('/devices/data-loggers', { record: 'dataLoggerDto' }),
) {}

@Injectable({ providedIn: 'root' })
export class ExternalSensors extends apiClass(
  dsAdminPackage,
  deviceOperations('/devices/external-sensors', { record: 'externalSensorDto' }),
) {}

@Injectable({ providedIn: 'root' })
export class KX9Sensors extends apiClass(
  dsAdminPackage,
  deviceOperations('/devices/kx9-sensors', { record: 'kX9SensorDto' }),
) {}
