import type { Observable } from 'rxjs';
import type { ComType, DataPlan, NetworkStatus } from '#common/records/enumerations/airtime';
import type { LongRangeDeviceDto } from '#common/records/items/device';

type AirtimeRequest = (ids: number[]) => Observable<unknown>;

export interface AirtimeDevices {
  deviceIds: number[];
  /** The type that all devices with a type share. */
  comType?: ComType;
  hasGsmSelection: boolean;
  allGsmSelection: boolean;
  currentNetworkStatus: ReadonlyMap<number, NetworkStatus>;
  requestedNetworkStatusChange: ReadonlyMap<number, NetworkStatus>;
  devicePlans: ReadonlyMap<number, DataPlan>;
}

export interface NetworkStatusData extends AirtimeDevices {
  activate$: AirtimeRequest;
  confirmActivate$: AirtimeRequest;
  deactivate$: AirtimeRequest;
  confirmDeactivate$: AirtimeRequest;
}

export function describeDevices(devices: readonly LongRangeDeviceDto[]): AirtimeDevices {
  const byId = <Value>(valueOf: (device: LongRangeDeviceDto) => Value | undefined) =>
    new Map(
      devices.flatMap((device) => {
        const value = valueOf(device);
        return value ? [[device.id, value] as const] : [];
      }),
    );
  const comTypes = [...new Set(byId((device) => device.comType).values())];
  const comType = comTypes.length === 1 ? comTypes[0] : undefined;
  return {
    deviceIds: devices.map(({ id }) => id),
    comType,
    hasGsmSelection: comTypes.includes('GSM'),
    allGsmSelection: comType === 'GSM',
    currentNetworkStatus: byId((device) => device.networkStatus),
    requestedNetworkStatusChange: byId((device) => device.airtimeNetworkStatusChangeRequested),
    devicePlans: byId((device) => device.dataPlan),
  };
}
