/*
 * Supplies sample subsystems, parameters and data entries for tests, each with defaults that a
 * caller can vary.
 */
import type { ParameterDataEntry, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';

/**
 * The last identifier lies above the 20 up to which the visibility flags editor offers subsystems.
 */
export const subsystems: SubsystemDto[] = [
  { id: 'system', identifier: 0, name: 'System' },
  { id: 'gps', identifier: 1, name: 'GPS' },
  { id: 'uhf', identifier: 2, name: 'UHF' },
  { id: 'camera', identifier: 21, name: 'Camera' },
];

/** A number that users may write, named like its id. */
export function parameter(id: string, fields: Partial<ParameterDto> = {}): ParameterDto {
  // The given fields come last, so they replace the defaults, even with an explicit undefined.
  return {
    id,
    name: id,
    identifier: 1,
    subsystemId: 'system',
    categoryId: 'main',
    value: 'UNSIGNED_INT',
    length: 1,
    write: true,
    isAvailableAsUserParameter: true,
    ...fields,
  };
}

export const visibilityFlags = parameter('flags', { name: 'Visibility Flags', value: 'FLAGS', length: 4 });

/**
 * Without data the entry still exists, but its data is undefined.
 */
export function factory(parameterId: string, data?: string): ParameterDataEntry {
  return { parameterId, data, isUserData: false };
}

export function user(parameterId: string, data?: string): ParameterDataEntry {
  return { parameterId, data, isUserData: true };
}
