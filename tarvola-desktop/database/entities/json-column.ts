/** The JSON text of a value; an absent value is handed back as it is. */
export function toJson(value: object | undefined): string | undefined;
export function toJson(value: object | null | undefined): string | null | undefined;
export function toJson(value: object | null | undefined): string | null | undefined {
  return value && JSON.stringify(value);
}

/** The value that a column written by `toJson` holds; nothing when it is empty. */
export function fromJson<Value>(text: string | null | undefined): Value | undefined {
  return text ? JSON.parse(text) : undefined;
}
