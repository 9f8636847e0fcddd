/*
 * Answers identification, telemetry and firmware updates from a device's memory. An update gathers
 * its bytes in `image` through `writeFirmware`, and `startFirmware` then checks them against the
 * catalogue and ends the state in which the device has only its bootloader.
 */
import type { DeviceContext } from '#desktop/hardwareInterop/contract/records';
import { firmwareVersions, versionText } from '../../demo/catalogue/firmware';
import { DAY, DEVICE_EPOCH, SECOND } from '../../demo/time';
import type { BootloaderCommands } from '../../driver/protocol';
import { dataAmounts } from './data-commands';
import { CommandRefused, type Memory } from './memory';
import { isUserItem, keyOf, withValues } from './parameter-items';
import { CLOCK } from './setting-commands';

const FIRMWARE_VERSION = '1:8';
const KNOWN_TO_THE_BOOTLOADER = ['1:1', '1:3', '1:4', '1:7', '1:11'];

/** With the values that change by themselves. */
export function currentParameters(memory: Memory) {
  // Whole seconds since the device epoch; a skew of 90,000 ms makes the result 90 higher.
  const time = Math.floor((Date.now() + memory.clockSkew - DEVICE_EPOCH) / SECOND);
  return withValues(memory.parameters, { ...dataAmounts(memory), [CLOCK]: time });
}

export function bootloaderCommands(
  memory: Memory,
  context: DeviceContext,
  canEnterBootloader: () => boolean,
): BootloaderCommands {
  // Lives as long as this set of commands and is not part of the memory, so it is not kept with
  // it.
  let image = Buffer.alloc(0);
  return {
    identify: () => context,

    readTelemetry() {
      const items = currentParameters(memory);
      return memory.hasOnlyBootloader
        ? { factory: items.filter((item) => KNOWN_TO_THE_BOOTLOADER.includes(keyOf(item))), user: [] }
        : { factory: items.filter((item) => !isUserItem(item)), user: items.filter(isUserItem) };
    },

    writeFirmware(offset, bytes) {
      if (!memory.hasOnlyBootloader && !canEnterBootloader()) throw new CommandRefused('noBootloader');
      // Drops whatever lay beyond the offset, so a write at 0 begins a new image. Pieces must come
      // in order, as a gap is not padded.
      image = Buffer.concat([image.subarray(0, offset), bytes]);
    },

    startFirmware() {
      // Both the exact length and the header at byte 0 must match a known version.
      const firmware = firmwareVersions.find(
        ({ version, binarySize }) =>
          image.length === binarySize && image.indexOf(`FIRMWARE ${versionText(version)}\n`) === 0,
      );
      if (!firmware) throw new CommandRefused('badFirmware');
      const day = (Date.parse(firmware.releaseDate ?? '') - DEVICE_EPOCH) / DAY;
      memory.parameters = withValues(memory.parameters, {
        [FIRMWARE_VERSION]: `${day},${versionText(firmware.version)}`,
      });
      memory.hasOnlyBootloader = false;
    },
  };
}
