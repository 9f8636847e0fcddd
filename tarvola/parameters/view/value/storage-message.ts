import { ParameterService } from '#common/parameters/parameter.service';
import { isIntegerKind } from '#common/parameters/value-types';
import type { ParameterDto } from '#common/records/catalogue/parameter';

/**
 * Says when a device would store something else than the text. The codec cuts a text to the bytes of its parameter, and
 * drops what lies between two steps of a number: a device that counts hours makes 26 of 26½.
 */
export function storageMessage(parameter: ParameterDto, text: string, field: Uint8Array): string | undefined {
  const { value: type } = parameter;
  if (type === 'STRING' || type === 'PHONE') {
    const isCut = new TextEncoder().encode(text).length > field.length;
    return isCut ? `text is longer than ${field.length} bytes` : undefined;
  }
  const isNumeric = isIntegerKind(type) || type === 'SIGNED_INT' || type === 'VHF_PATTERN';
  const stored = isNumeric ? ParameterService.parse(parameter, field) : undefined;
  return stored === undefined || areEqualNumbers(stored, text)
    ? undefined
    : 'the device cannot store this value exactly';
}

/** Of two comma-separated lists. Factors such as 1.1 leave a trace in the last digits. */
function areEqualNumbers(first: string, second: string): boolean {
  const [numbers, others] = [first, second].map((list) => list.split(',').map(Number));
  return numbers.every((number, index) => Math.abs(number - others[index]) <= Math.abs(number) * 1e-9);
}
