/*
 * Turns a value of any shape into query entries. The exported function decides whether the key
 * survives, and the recursive one then appends, spreads or serializes. `HttpParams` is immutable,
 * so each step returns a new object that the next one has to build on.
 */
import type { HttpParams } from '@angular/common/http';

/**
 * Dates count as plain values here; otherwise they would be spread into their properties, of which
 * they have none.
 */
function isStructured(value: unknown): value is object {
  return typeof value === 'object' && value !== null && !(value instanceof Date);
}

/** Adds one value to a query. A record is spread into one entry for each property and loses its key, unless `deep`. */
export function addToHttpParams(params: HttpParams, value: unknown, key?: string, deep = false): HttpParams {
  return addToHttpParamsRecursive(params, value, isStructured(value) && !deep ? undefined : key, deep);
}

function addToHttpParamsRecursive(params: HttpParams, value: unknown, key?: string, deep = false): HttpParams {
  // Null and undefined add no entry, not even an empty one.
  if (value == null) {
    return params;
  }
  if (!isStructured(value)) {
    if (key === undefined) {
      throw new Error(`key may not be null if value is ${value instanceof Date ? 'Date' : 'not object or array'}`);
    }
    return params.append(key, value instanceof Date ? value.toISOString() : String(value));
  }
  const entries = Object.entries(value);
  // Without a key, a record's property names become the keys, while list elements stay without
  // one. So `[{ a: 1 }, { a: 2 }]` gives `a=1&a=2`.
  if (key === undefined) {
    const isList = Array.isArray(value);
    return entries.reduce(
      (sum, [name, part]) => addToHttpParamsRecursive(sum, part, isList ? undefined : name),
      params,
    );
  }
  // With a key, `deep` writes one level of brackets, as in `key[0]=x`. Otherwise a nested record
  // stays whole as JSON, as in `b={"c":2}`.
  return deep
    ? entries.reduce((sum, [name, part]) => sum.append(`${key}[${name}]`, String(part)), params)
    : params.append(key, JSON.stringify(value));
}
