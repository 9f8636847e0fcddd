/*
 * Describes two header buttons whose visibility is given as functions, so that it follows the
 * connection state instead of being fixed when the array is built. Clicking does something for the
 * remote stick alone.
 */
import type { DatatableHeaderIconButton } from '#web/table/config/datatable-config';
import type { DeviceConnectionService } from './device-connection.service';

/** The header buttons that show the state of Bluetooth and of the remote stick. */
export function linkButtons(connections: DeviceConnectionService, isMac: boolean): DatatableHeaderIconButton[] {
  const { isBluetoothConnected, isNativeBleAvailable, isNativeBleOn, isRFConnected } = connections;
  return [
    {
      id: 'bluetooth-stick-button',
      svgIcon: () => (isBluetoothConnected() || isNativeBleOn() ? 'bluetooth' : 'bluetooth-disabled'),
      hoverText: () => {
        if (isBluetoothConnected()) return 'Bluetooth Stick Connected';
        return isNativeBleOn()
          ? 'Bluetooth is scanning for devices...'
          : 'Turn on Bluetooth to start scanning for devices';
      },
      // A connected stick shows the button on any platform. Without one it is hidden on a Mac, and
      // elsewhere when native Bluetooth is unavailable.
      doHide: () => !isBluetoothConnected() && (isMac || !isNativeBleAvailable()),
    },
    {
      id: 'rf-stick-button',
      svgIcon: 'radiofrequency',
      hoverText: 'Remote Stick Connected. Click to connect a device.',
      doHide: () => !isRFConnected(),
      onClick: () => connections.connectRfDevice(),
    },
  ];
}
