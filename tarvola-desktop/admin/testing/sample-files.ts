/**
 * Builds the bytes of small data files for tests: a 78-byte header with the data type at byte 24,
 * then records that begin with their time in seconds since 2000.
 */
export function binaryFile(dataType: number, ...records: Uint8Array[]): Buffer {
  const header = Buffer.alloc(78).fill(0x5a, 4, 8);
  header[24] = dataType;
  return Buffer.concat([header, ...records]);
}

const secondsSince2000 = (time: string) => (Date.parse(time) - Date.UTC(2000, 0)) / 1000;

/** A validated fix near Berlin, with all channel bytes unset. */
export function kpfRecord(time: string, size = 33): Buffer {
  const record = Buffer.alloc(size).fill(255, 18, 29);
  [secondsSince2000(time), 3_785_071, 901_731, 5_036_905].forEach((word, index) =>
    record.writeInt32BE(word, 4 * index),
  );
  record[16] = 0x14;
  return record;
}

export function adf3Record(time: string): Buffer {
  // The time overwrites the four zeros. Read as a signed byte, 0xfb is -5.
  const record = Buffer.from([0, 0, 0, 0, 1, 2, 3, 0xfb]);
  record.writeUInt32LE(secondsSince2000(time));
  return record;
}
