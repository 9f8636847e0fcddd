import { type ComType, type DataPlan, NetworkStatus } from '#common/records/enumerations/airtime';
import { enumToLabel } from '#web/shared/format/enum-labels';
import type { AirtimeDevices } from './network-status-data';

export interface StatusRow {
  label: string;
  count: number;
  ids: number[];
}

const satelliteServices: Partial<Record<ComType, string>> = { GLOBALSTAR: 'Globalstar', IRIDIUM: 'Iridium' };

const planNames: Partial<Record<DataPlan, string>> = {
  THREE_KBYTE: '3 kB',
  POOLED_THREE_KBYTE: 'Pooled 3 kB',
  POOLED_TWELVE_KBYTE: 'Pooled 12 kB',
  TEST_2_5_KBYTE: 'Test 2.5 kB',
  TEST_4_KBYTE: 'Test 4 kB',
};

const lines = (...texts: (string | false | undefined)[]) => texts.flatMap((text) => text || []);

function wording({ deviceIds, comType }: AirtimeDevices) {
  const verb = comType === 'GLOBALSTAR' ? 'send' : 'send and receive';
  return {
    ids: deviceIds.join(', '),
    service: (comType && satelliteServices[comType]) ?? 'service',
    ability: `able to ${verb} data via ${comType === 'GSM' ? 'network' : 'satellite'}`,
  };
}

export function activationTexts(devices: AirtimeDevices): string[] {
  const { ids, service, ability } = wording(devices);
  const plan = devices.comType === 'IRIDIUM' && devices.devicePlans.get(devices.deviceIds[0]);
  const underPlan = plan ? ` under the ${planNames[plan] ?? enumToLabel(plan)} plan` : '';
  return lines(
    `Are you sure you want to (re)activate ${service} for device(s) ${ids}${underPlan}?`,
    `• The device(s) ${ids} will be ${ability}.`,
    devices.comType === 'GLOBALSTAR' && '• Activation requests may take up to 1 business day to complete.',
  );
}

export function deactivationTexts(devices: AirtimeDevices): string[] {
  const { ids, service, ability } = wording(devices);
  return [
    `Are you sure you want to deactivate ${service} for device(s) ${ids}?`,
    `• The device(s) ${ids} will no longer be ${ability}.`,
  ];
}

export function consequenceText({ deviceIds, comType, hasGsmSelection }: AirtimeDevices): string {
  return lines(
    `Deactivating airtime for device(s) ${deviceIds.join(', ')} will result in the following:`,
    hasGsmSelection ? '• Network service will be disabled' : '• Satellite service will be disabled',
    '• No further monthly service fees will be charged',
    comType && comType in satelliteServices && '• If reactivated later, a reactivation fee will apply',
    hasGsmSelection && '• Reactivating airtimes for GSM is not possible',
    comType === 'GLOBALSTAR' && '• Deactivation requests may take up to 1 business day to complete',
  ).join('\n');
}

export function statusRows(devices: AirtimeDevices): StatusRow[] {
  const labels = [...new Set(devices.deviceIds.map((id) => statusLabel(devices, id)))];
  return labels
    .sort((first, second) => first.localeCompare(second))
    .map((label) => {
      const ids = devices.deviceIds.filter((id) => statusLabel(devices, id) === label);
      return { label, count: ids.length, ids };
    });
}

function statusLabel({ requestedNetworkStatusChange, currentNetworkStatus }: AirtimeDevices, id: number): string {
  const requested = requestedNetworkStatusChange.get(id);
  if (requested) return requested === 'DEACTIVATED' ? 'Deactivation Requested' : 'Activation Requested';
  const status = Object.values(NetworkStatus).find((known) => known === currentNetworkStatus.get(id));
  return status ? enumToLabel(status) : 'No network status';
}
