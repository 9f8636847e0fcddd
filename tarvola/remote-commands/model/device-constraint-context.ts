export interface DeviceConstraintContext {
  deviceTypeCustomerName?: string | null;
  /** In capitals: "GLOBALSTAR", "IRIDIUM", "GSM" … */
  comType?: string | null;
}

export function isDeviceOrbethCedarGlobalstar(device: DeviceConstraintContext | null | undefined): boolean {
  return device?.comType === 'GLOBALSTAR' && /orbeth cedar/i.test(device.deviceTypeCustomerName ?? '');
}
