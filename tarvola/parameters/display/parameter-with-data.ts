import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';

export interface ParameterEntries {
  factory?: ParameterDataEntry;
  user?: ParameterDataEntry;
}

export interface ParameterWithData extends ParameterEntries {
  parameter: ParameterDto;
}

/** Of two entries of one kind, the later one counts. */
export function entriesByParameterId(entries: readonly ParameterDataEntry[]): Map<string, ParameterEntries> {
  const byId = new Map<string, ParameterEntries>();
  for (const entry of entries) {
    byId.set(entry.parameterId, { ...byId.get(entry.parameterId), [entry.isUserData ? 'user' : 'factory']: entry });
  }
  return byId;
}

/** What tells the entries of one list apart: the parameter, and whether it is the user or the factory value. */
export function identityOf({ parameterId, isUserData }: ParameterDataEntry): string {
  return `${isUserData ? 'user' : 'factory'}:${parameterId}`;
}
