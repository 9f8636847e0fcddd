/*
 * Finds a well-known parameter in a catalogue by its pair of subsystem and identifier, and picks
 * the value that counts for a parameter out of a list of entries.
 */
import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';
import {
  type WellKnownParameter,
  wellKnownParameters,
} from '#web/remote-commands/command/parameters-identifier.service';

export function findParameter(
  catalogue: readonly ParameterDto[] | undefined,
  name: WellKnownParameter,
): ParameterDto | undefined {
  const [subsystemIdentifier, identifier] = wellKnownParameters[name];
  return catalogue?.find(
    (parameter) => parameter.subsystemIdentifier === subsystemIdentifier && parameter.identifier === identifier,
  );
}

/** What is in force on a device: the user's value, else the factory's. */
export function dataInForce(values: readonly ParameterDataEntry[] = [], parameter?: ParameterDto): string {
  const entries = values.filter(({ parameterId }) => parameterId === parameter?.id);
  // A user entry wins even without data: beside a factory '0' it yields the empty fallback, not
  // the '0'.
  return (entries.find(({ isUserData }) => isUserData) ?? entries.at(0))?.data ?? '';
}
