const bytesPerValue = Float64Array.BYTES_PER_ELEMENT;

/** Reads packed records of little-endian doubles. The bytes may lie anywhere in their buffer; a cut-off record is ignored. */
export function readPoints<Field extends string>(
  bytes: Uint8Array | undefined,
  fields: readonly Field[],
): Record<Field, number>[] {
  if (!bytes) return [];
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const recordBytes = fields.length * bytesPerValue;
  return Array.from({ length: Math.floor(bytes.byteLength / recordBytes) }, (_, index) => {
    const point: Record<string, number> = {};
    fields.forEach(
      (field, place) => (point[field] = view.getFloat64(index * recordBytes + place * bytesPerValue, true)),
    );
    return point;
  });
}
