/*
 * Builds random requests for a channel from its declared shapes, with real sample values where
 * there are some. collectFields fills the samples from recorded values; argumentsFor then walks
 * the shapes through valueOf, which calls itself for lists and alternatives and recordOf for
 * nested fields. The samples have to be filled before argumentsFor is called, because it looks
 * them up while it builds.
 */
import * as fc from 'fast-check';
import { damagedMembers } from '#common/testing/damage';
import { argumentShapes } from '../check-arguments';
import type { Fields, Shape } from '../shape';

/** Real values, by the name of a record type, of an argument or of a field. */
export type Samples = Map<string, unknown[]>;

/** Files the plain values inside `value` under the names of their fields. */
export function collectFields(samples: Samples, value: unknown): void {
  if (typeof value !== 'object' || value === null || ArrayBuffer.isView(value)) return;
  for (const [name, member] of Object.entries(value)) {
    if (typeof member === 'object') collectFields(samples, member);
    else if (member !== undefined) samples.set(name, [...new Set([...(samples.get(name) ?? []), member])]);
  }
}

/** Arguments of the channel's types, made of the samples where there are some; two in three are then damaged. */
export function argumentsFor(channel: string, samples: Samples): fc.Arbitrary<unknown[]> {
  function plain(kind: string, name: string, other: fc.Arbitrary<unknown>): fc.Arbitrary<unknown> {
    // A list named `deviceIds` without samples of its own falls back to those of `deviceId`.
    // Values of another type than the wanted kind are dropped.
    const known = (samples.get(name) ?? samples.get(name.replace(/s$/, '')))?.filter((it) => typeof it === kind);
    return known?.length ? fc.constantFrom(...known) : other;
  }

  function membersOf(fields: Fields, rarity: number): [string, fc.Arbitrary<unknown>][] {
    return Object.entries(fields).map(([field, shape]) => {
      const name = field.replace('?', '');
      const value = valueOf(shape, name);
      // An optional member is left undefined `rarity` times for each time it gets a value. A
      // record of 20 fields has a rarity of ceil(20 / 8) = 3, so three in four are absent and
      // large records stay small.
      return [name, name === field ? value : fc.oneof({ arbitrary: fc.constant(undefined), weight: rarity }, value)];
    });
  }

  function recordOf(fields: Fields): fc.Arbitrary<unknown> {
    const members = membersOf(fields, Math.ceil(Object.keys(fields).length / 8));
    return fc
      .record(Object.fromEntries(members))
      .map((record) => Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)));
  }

  function valueOf(shape: Shape, name: string): fc.Arbitrary<unknown> {
    if (typeof shape === 'object') {
      if ('fields' in shape) return recordOf(shape.fields);
      if ('anyOf' in shape) return fc.oneof(...shape.anyOf.map((it) => valueOf(it, name)));
      if ('list' in shape) return fc.array(valueOf(shape.list, name), { minLength: 1, maxLength: 2 });
      const any = fc.constantFrom(...shape.oneOf);
      return fc.oneof({ arbitrary: plain('string', name, any), weight: 3 }, any);
    }
    if (shape === 'string') return plain(shape, name, fc.constantFrom('north', '2025-05-01T00:00:10.000Z'));
    if (shape === 'number') return plain(shape, name, fc.integer({ min: 1, max: 20 }));
    if (shape === 'boolean') return fc.boolean();
    if (shape === 'bytes') return fc.uint8Array();
    if (shape === 'object' || shape === 'unknown') return fc.constant({});
    const real = samples.get(shape);
    return real?.length ? fc.constantFrom(...real) : recordOf(argumentShapes.records[shape]);
  }

  const valid = fc.tuple(...membersOf(argumentShapes.channels[channel], 1).map(([, value]) => value));
  // Samples are drawn as the very objects that were collected, so valid arguments are copied, or a
  // handler that changes its input would alter later requests.
  return fc.oneof(
    valid.map((args) => structuredClone(args)),
    { arbitrary: damagedMembers(valid), weight: 2 },
  );
}
