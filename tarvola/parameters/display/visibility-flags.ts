import type { ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';

export const VISIBILITY_FLAGS = 'Visibility Flags';

const FLAG_COUNT = 32;

/** The parameter whose bit n says that the subsystem with the identifier n is visible. */
export function isVisibilityFlags({ value, name }: ParameterDto): boolean {
  return value === 'FLAGS' && name === VISIBILITY_FLAGS;
}

export function isSubsystemVisible(identifier: number | undefined, flags: number | string): boolean {
  if (identifier == null || identifier < 0 || identifier >= FLAG_COUNT) return false;
  return ((parseInt(String(flags), 10) >>> identifier) & 1) === 1;
}

/** Nothing unless the text is a value of the visibility flags and the subsystems are known. */
export function getFormattedVisibilityFlags(
  parameter: ParameterDto,
  flags: string,
  subsystems: readonly SubsystemDto[] | null | undefined,
): string | undefined {
  if (!isVisibilityFlags(parameter) || !subsystems?.length || Number.isNaN(parseInt(flags, 10))) return undefined;
  return subsystems
    .filter(({ identifier }) => isSubsystemVisible(identifier, flags))
    .map(({ name }) => name)
    .join(', ');
}
