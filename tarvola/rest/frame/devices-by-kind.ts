/**
 * Maps the class names of a package to item kinds and hands back the same classes, without
 * creating instances. The generic lookup keeps the exact type of each class, where a plain
 * property read would only give `unknown`. A package has to supply all the listed names, or the
 * call does not compile.
 */
type DeviceClassName =
  | 'Collars'
  | 'Traps'
  | 'DropOffs'
  | 'ExternalSensors'
  | 'Cameras'
  | 'ConfigurationDevices'
  | 'DataLoggers'
  | 'KX9Sensors';

/** Files a package's device classes under the item kinds that they serve. */
export function devicesByKind<Classes extends Record<DeviceClassName, unknown>>(classes: Classes) {
  const named = <Name extends DeviceClassName>(name: Name): Classes[Name] => classes[name];
  return {
    collar: named('Collars'),
    trap: named('Traps'),
    dropOff: named('DropOffs'),
    externalSensor: named('ExternalSensors'),
    camera: named('Cameras'),
    configurationDevice: named('ConfigurationDevices'),
    dataLogger: named('DataLoggers'),
    kx9Sensor: named('KX9Sensors'),
  };
}
