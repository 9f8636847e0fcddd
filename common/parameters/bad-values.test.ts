/*
 * Throws generated input at the parameter codec in both directions: random bytes at `parse`, and
 * damaged display text at `code`. Codings are drawn first, then bytes of exactly their length, and
 * the second test decodes those bytes to get a plausible text to damage. Either a result or a
 * clear error passes.
 */
import * as fc from 'fast-check';
import { expect, test } from 'vitest';
import { ParameterValueType } from '../records/enumerations/catalogue';
import { damagedText } from '../testing/damage';
import { expectResultOrClearError, generated } from '../testing/generated-cases';
import { ParameterService } from './parameter.service';
import type { Coding } from './value-types';

/**
 * Types not named here get 4 bytes, and `oddLength` overrides both.
 */
const lengths: Partial<Record<ParameterValueType, number>> = {
  PHONE: 20,
  DATE: 3,
  DATE_TIME_AND_UNSIGNED_INT: 6,
  DATE_AND_VERSION_1_1_1: 6,
  VHF_PATTERN: 3,
  LIST_DATE_TIME_AND_HEX_8: 16,
};
const codings = fc
  .record({
    value: fc.constantFrom(...Object.values(ParameterValueType)),
    oddLength: fc.option(fc.nat(9), { freq: 2 }),
    factor: fc.constantFrom(undefined, 1000, 0.5),
    offset: fc.constantFrom(undefined, -10),
  })
  .map(({ oddLength, ...coding }) => ({ ...coding, length: oddLength ?? lengths[coding.value] ?? 4 }));

const fields = codings.chain((coding) => {
  const bytes = fc.uint8Array({ minLength: coding.length, maxLength: coding.length });
  return fc.record({ coding: fc.constant(coding), bytes });
});

/**
 * Random bytes would hardly ever form a phone number that gets past the encoder's check, so a
 * valid one is given.
 */
function shown(coding: Coding, bytes: Uint8Array): string {
  try {
    return coding.value === 'PHONE' ? '+4915123456789' : (ParameterService.parse(coding, bytes) ?? '');
  } catch {
    return '1';
  }
}

test('any bytes of a parameter are read or refused', generated, () =>
  expectResultOrClearError(fields, ({ coding, bytes }) => ParameterService.parse(coding, bytes)),
);

test('a damaged parameter value is encoded or refused', generated, () => {
  const values = fields.chain(({ coding, bytes }) =>
    fc.record({ coding: fc.constant(coding), data: damagedText(fc.constant(shown(coding, bytes))) }),
  );
  return expectResultOrClearError(
    values,
    ({ coding, data }) => {
      // Writable, and in subsystem 2 rather than 4, so that neither the write check nor the beacon
      // check stops the text before it is encoded.
      const parameter = { ...coding, id: 'p', identifier: 1, subsystemId: 's', write: true };
      const field = ParameterService.code(
        { parameterId: 'p', data },
        { parameterConfigs: [{ parameterId: 'p' }] },
        { parameters: [parameter], subsystems: [{ id: 's', identifier: 2 }] },
      );
      if (coding.value === 'FLOAT') expect(ParameterService.parse(coding, field)).not.toMatch(/Infinity|NaN/);
    },
    2000,
  );
});
