/*
 * Builds fast-check generators that take valid bytes, texts or objects and spoil them slightly.
 * Bytes and texts are both turned into lists of parts, edited by `damagedSequence` and put
 * together again. Objects are cloned and edited member by member instead.
 */
import * as fc from 'fast-check';

// These generators change a valid input in a few places, so that most of their cases get past the first check.

const ODD_NUMBERS = [0, -1, 1, 0.5, 255, 1e-9, 2 ** 31, 2 ** 53, -1e15, 1e308, NaN, Infinity, -Infinity];
const ODD_MARKS = ['', ' ', '\0', '\n', '\t', '"', '%', ',', ';', '<', '&', '\ud800', 'ä😀'];
const ODD_WORDS = ["' or 1=1 --", '../..', 'N/A', '1e999', '9'.repeat(400), '__proto__', 'constructor', 'toString'];
const ODD_DATES = ['0000-00-00', '2024-02-30', '9999-12-31T23:59:59Z', '1969-12-31'];
const ODD_TEXTS = [...ODD_MARKS, ...ODD_WORDS, ...ODD_DATES];

/**
 * A position chosen before the length is known; users reduce it modulo the current length.
 * `noBias` keeps fast-check from favouring small values, which would crowd the edits at the start.
 */
const place = fc.noBias(fc.nat(1_000_000));
const oddNumber = fc.oneof(fc.constantFrom(...ODD_NUMBERS), fc.integer({ min: -400, max: 100_000 }));
const oddText = fc.oneof(fc.constantFrom(...ODD_TEXTS), oddNumber.map(String), fc.string({ unit: 'binary' }));
/**
 * One branch makes exactly one edit, the other none to four, so some inputs stay intact.
 */
const fewOf = <Edit>(edit: fc.Arbitrary<Edit>) =>
  fc.oneof(fc.array(edit, { maxLength: 1, minLength: 1 }), fc.array(edit, { maxLength: 4 }));

/** Overwrites, inserts, removes, repeats or cuts off. */
function damagedSequence<Part>(valid: fc.Arbitrary<Part[]>, noise: fc.Arbitrary<Part[]>): fc.Arbitrary<Part[]> {
  const kind = fc.constantFrom('overwrite', 'overwrite', 'overwrite', 'insert', 'remove', 'repeat', 'cut');
  return fc.tuple(valid, fewOf(fc.tuple(kind, place, noise))).map(([intact, edits]) =>
    edits.reduce((parts, [kind, place, odd]) => {
      // The extra 1 allows a place behind the last part. With a, b, c, d, start 1 and noise x, y,
      // overwrite gives a x y d, insert a x y b c d, remove a d, repeat a b c d b c d, and cut a.
      const start = place % (parts.length + 1);
      const end = start + odd.length;
      const inserted = { overwrite: odd, insert: odd, repeat: parts.slice(start, end + 8), remove: [], cut: [] }[kind];
      const rest = { overwrite: end, insert: start, repeat: start, remove: end, cut: parts.length }[kind];
      return parts.slice(0, start).concat(inserted, parts.slice(rest));
    }, intact),
  );
}

export function damagedBytes(valid: fc.Arbitrary<Uint8Array>): fc.Arbitrary<Uint8Array<ArrayBuffer>> {
  const noise = fc.array(fc.oneof(fc.nat(255), fc.constantFrom(0, 128, 255)), { minLength: 1, maxLength: 16 });
  const lists = valid.map((bytes) => [...bytes]);
  return damagedSequence(lists, noise).map((bytes) => Uint8Array.from(bytes));
}

/** Works on whole words and numbers. */
export function damagedText(valid: fc.Arbitrary<string>): fc.Arbitrary<string> {
  // The number pattern comes first, so "a=-12.5;" splits into "a", "=", "-12.5" and ";". The three
  // alternatives cover every character, so joining undamaged parts restores the text.
  const words = valid.map((text): string[] => text.match(/-?\d+(\.\d+)?|\w+|\W/g) ?? []);
  return damagedSequence(words, fc.tuple(oddText)).map((parts) => parts.join(''));
}

/**
 * Lists every member with its holder, outer ones before their own members. Views such as
 * `Uint8Array` are not entered, so a byte array is replaced whole.
 */
function slotsOf(value: unknown): [holder: object, key: string][] {
  if (typeof value !== 'object' || value === null || ArrayBuffer.isView(value)) return [];
  return Object.entries(value).flatMap(([key, member]): [object, string][] => [[value, key], ...slotsOf(member)]);
}

/** Replaces members at any depth, mostly by odd values of their own type. */
export function damagedMembers<Value extends object>(valid: fc.Arbitrary<Value>): fc.Arbitrary<Value> {
  const anything = fc.oneof(fc.constantFrom(undefined, null), fc.anything({ maxDepth: 1, withDate: true }));
  const edit = fc.record({ place, keepsType: fc.nat(3), number: oddNumber, text: oddText, anything });
  return fc.tuple(valid, fewOf(edit)).map(([intact, edits]) => {
    const value = structuredClone(intact);
    for (const { place, keepsType, number, text, anything } of edits) {
      // Listed anew for each edit, since the one before may have removed or added members.
      const slots = slotsOf(value);
      if (slots.length === 0) break;
      const [holder, key] = slots[place % slots.length];
      const old: unknown = Reflect.get(holder, key);
      // A list is emptied or doubled. For null, undefined or a plain object nothing matches, so
      // the member becomes undefined.
      const sameType = Array.isArray(old)
        ? [[], [...old, ...old]][place % 2]
        : [number, text, !old].find((odd) => typeof odd === typeof old);
      Reflect.set(holder, key, keepsType ? sameType : structuredClone(anything));
    }
    return value;
  });
}
