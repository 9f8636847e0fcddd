import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';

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

/** What is in force on a device: the user's value, else the factory's. */
export function dataInForce(values: readonly ParameterDataEntry[] = [], parameter?: ParameterDto): string {
  const entries = values.filter(({ parameterId }) => parameterId === parameter?.id);
  return (entries.find(({ isUserData }) => isUserData) ?? entries.at(0))?.data ?? '';
}
