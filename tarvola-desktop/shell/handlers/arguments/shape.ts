/**
 * What a declared type looks like at run time. A text is a plain kind ("string", "number", "boolean", "bytes",
 * "object", "unknown") or the name of a record.
 */
export type Shape = string | { list: Shape } | { oneOf: string[] } | { anyOf: Shape[] } | { fields: Fields };

/** A name with a trailing question mark may be absent or null. */
export type Fields = Record<string, Shape>;

export interface ArgumentShapes {
  /** The arguments of each channel, in their order. */
  channels: Record<string, Fields>;
  records: Record<string, Fields>;
}
