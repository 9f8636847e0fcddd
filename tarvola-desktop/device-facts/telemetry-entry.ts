import type { ParameterDto } from '#common/records/catalogue/parameter';

/** What the device layer needs to know of a parameter; a catalogue row with its subsystem joined has all of it. */
export interface TelemetryParameter
  extends Pick<ParameterDto, 'id' | 'identifier' | 'write' | 'obsolete'>, Partial<Pick<ParameterDto, 'subsystemId'>> {
  subsystem?: { identifier: number };
}

/** One value that a device has reported, with its parameter from the catalogue. */
export interface TelemetryEntry<Parameter extends TelemetryParameter = TelemetryParameter> {
  parameter: Parameter;
  data?: string;
  isUserData?: boolean;
}
