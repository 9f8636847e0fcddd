import type { ParameterDto } from '#common/records/catalogue/parameter';

/** Unlike catalogue ids, the two identifiers never change. */
export function findParameter(
  catalogue: readonly ParameterDto[] | undefined,
  subsystemIdentifier: number,
  identifier: number,
): ParameterDto | undefined {
  return catalogue?.find(
    (parameter) => parameter.subsystemIdentifier === subsystemIdentifier && parameter.identifier === identifier,
  );
}
