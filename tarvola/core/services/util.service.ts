/*
 * Keeps the state of the device lists in session storage and compares firmware versions. Chosen
 * devices are stored as one JSON list under a fixed key, while filters and local device state lie
 * under keys that share a prefix and are removed by it. A new selection clears the local device
 * state and empties the list, but leaves the filters alone.
 */
import { inject, Injectable, signal } from '@angular/core';
import type { Maybe } from '#common/maybe';
import { SessionStorageService } from '../storage/session-storage.service';

type Firmware = Maybe<{ version?: Maybe<Partial<Record<'major' | 'minor' | 'release', Maybe<number>>>> }>;

interface DeviceFirmware {
  firmwareVersion?: Firmware;
  newestFirmwareVersion?: Firmware;
  isBootloader?: Maybe<boolean>;
}

/** A row of the device selector. */
export interface SelectedDevice {
  id: number;
  checked: boolean;
}

const deviceIdsKey = 'DeviceIds';
export const deviceListFiltersKeyPrefix = 'device-list-filters-';
export const localDeviceKeyPrefix = 'local-device-';

/** What the device lists share: the chosen devices, their filters and the firmware comparison. */
@Injectable({ providedIn: 'root' })
export class UtilService {
  private readonly sessionStorageService = inject(SessionStorageService);

  readonly activeFiltersCount = signal(0);

  setSessionDeviceIds(devices: readonly SelectedDevice[]): void {
    this.sessionStorageService.set(deviceIdsKey, devices);
  }

  getSessionDeviceIds(): SelectedDevice[] {
    const text = this.sessionStorageService.get(deviceIdsKey);
    // Storing `undefined` leaves the text 'undefined', which `JSON.parse` would reject; it reads
    // as an empty list, just like a missing key.
    return text && text !== 'undefined' ? JSON.parse(text) : [];
  }

  /** A device that sits in its bootloader can use any firmware. */
  hasNewerFirmware({ firmwareVersion, newestFirmwareVersion, isBootloader }: DeviceFirmware): boolean {
    // Comes before the bootloader check: without a known newest firmware there is nothing to
    // offer, even to a bootloader.
    if (!newestFirmwareVersion) return false;
    if (isBootloader) return true;
    // A missing part, or a missing version, counts as 0.
    const lead = (part: 'major' | 'minor' | 'release') =>
      (newestFirmwareVersion.version?.[part] ?? 0) - (firmwareVersion?.version?.[part] ?? 0);
    // The first part that differs decides, since a lead of 0 falls through to the next. From 2.3.4
    // to 2.2.9 the leads are 0 and -1, so the release is not looked at and the answer is false.
    return (lead('major') || lead('minor') || lead('release')) > 0;
  }

  clearDeviceListFilters(): void {
    this.removeKeys(deviceListFiltersKeyPrefix);
  }

  clearLocalDeviceState(): void {
    this.removeKeys(localDeviceKeyPrefix);
  }

  clearDeviceSelectorSession(): void {
    console.info('Device selection changed');
    this.clearLocalDeviceState();
    this.setSessionDeviceIds([]);
  }

  private removeKeys(prefix: string): void {
    // `Object.keys` takes a copy of the keys, so removing entries inside the loop skips none.
    for (const key of Object.keys(sessionStorage)) {
      if (key.startsWith(prefix)) this.sessionStorageService.remove(key);
    }
  }
}
