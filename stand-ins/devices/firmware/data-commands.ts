/*
 * Serves records, motion data and live sensor samples. Motion types (ACC and MAG) are read from
 * the flash through a `MotionImage`, the others from record lists, which may belong to the device
 * or to one collar's slot in a terminal. `dataAmounts` derives the fill levels that telemetry
 * reports from the same two stores.
 */
import type { DeviceRecord, DriverDataType, MonitorSample } from '#desktop/hardwareInterop/contract/records';
import type { ParameterValues } from '../../demo/devices';
import { BLOCK_BYTES, type DataCommands, SECTORS_PER_BLOCK } from '../../driver/protocol';
import { MotionImage } from '../../motion/motion-image';
import { CommandRefused, type Memory } from './memory';

const RECORD_BYTES = 16;
const MONITOR = { samples: 16, spacing: 6 };
const SENSOR_OFFSET = [0.05, -0.03, 0.02];

const isMotion = (type: DriverDataType) => type === 'ACC' || type === 'MAG';

/**
 * A page begun counts in full: 40 records are 640 bytes, so 2 pages of 512 or 3 of 264. A missing
 * list gives 0.
 */
export const pagesOf = (records: DeviceRecord[] = [], pageBytes = 512) =>
  Math.ceil((records.length * RECORD_BYTES) / pageBytes);

function flashOf({ flash }: Memory, type: DriverDataType): MotionImage {
  if (!isMotion(type)) throw new CommandRefused('invalid');
  return new MotionImage({ dataType: type, runs: flash[type] ?? [] });
}

/** The block that is being written counts. */
const blocksOf = (memory: Memory, type: DriverDataType) =>
  Math.ceil(flashOf(memory, type).numberOfSectors / SECTORS_PER_BLOCK);

/** The parameters that tell how much a device holds. */
export function dataAmounts(memory: Memory): ParameterValues {
  // GPS is told as a number of fixes, the rest as bytes of whole pages or blocks: 33 collar logs
  // are 528 bytes and give 1024.
  const { GPS, Activity, Proximity, MIT, VIT, Separation, CollarLog } = memory.records;
  return {
    '1:53': 512 * pagesOf(CollarLog),
    '2:3': GPS?.length ?? 0,
    '6:21': BLOCK_BYTES * blocksOf(memory, 'ACC'),
    '6:40': 264 * pagesOf(Activity, 264),
    '10:10': 512 * pagesOf(Proximity),
    '10:30': 512 * pagesOf(MIT),
    '10:31': 512 * pagesOf(VIT),
    '10:32': 512 * pagesOf(Separation),
    '20:2': BLOCK_BYTES * blocksOf(memory, 'MAG'),
  };
}

/**
 * Returns the slot itself, not a copy, so callers change the memory through it.
 */
export function slotOf({ collars }: Memory, collarId: number) {
  if (!(collarId in collars)) throw new CommandRefused('invalid');
  return collars[collarId];
}

/** A collar at the desk is turned every way in the hand, so its samples lie on a sphere around the sensor's offset. */
function turnedInHand(type: DriverDataType, time: number): number[] {
  const radius = type === 'MAG' ? 0.5 : 1;
  // Two different periods, about 3.1 s for the heading and 8.2 s for the tilt, keep the path from
  // closing after one turn.
  const [heading, tilt] = [time / 500, time / 1300];
  const direction = [Math.cos(tilt) * Math.cos(heading), Math.cos(tilt) * Math.sin(heading), Math.sin(tilt)];
  return direction.map((component, axis) => radius * component + SENSOR_OFFSET[axis]);
}

function readSensor(type: DriverDataType): MonitorSample[] {
  return Array.from({ length: MONITOR.samples }, (_, index) => {
    // Samples are integers in thousandths, so 0.05 becomes 50. The times of the 16 samples span 90
    // ms.
    const [x, y, z] = turnedInHand(type, Date.now() + index * MONITOR.spacing).map((axis) => Math.round(axis * 1000));
    return { x, y, z };
  });
}

export function dataCommands(memory: Memory): DataCommands {
  // Compares with undefined so that a collar number of 0 would still select a slot.
  const holder = (collarId?: number) => (collarId === undefined ? memory : slotOf(memory, collarId));
  const recordsOf = (type: DriverDataType, collarId?: number) => holder(collarId).records[type] ?? [];
  return {
    count: (type, collarId) => (isMotion(type) ? blocksOf(memory, type) : recordsOf(type, collarId).length),
    readRecords: (type, first, count, collarId) => recordsOf(type, collarId).slice(first, first + count),
    // Counts in sectors, whereas `streamBlocks` takes blocks and multiplies both its numbers by
    // `SECTORS_PER_BLOCK`.
    readSectors: (type, first, count) => flashOf(memory, type).read(first, count),
    streamBlocks: (type, first, count) =>
      flashOf(memory, type).read(first * SECTORS_PER_BLOCK, count * SECTORS_PER_BLOCK),
    readSensor,
    erase(type, collarId) {
      // Without a type the record lists go and the flash stays; motion data is erased by naming
      // its type.
      if (!type) holder(collarId).records = {};
      else if (isMotion(type)) delete memory.flash[type];
      else delete holder(collarId).records[type];
    },
  };
}
