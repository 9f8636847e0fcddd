/*
 * Converts between a telemetry item's raw bytes and the display value of its parameter. `codingOf`
 * finds the catalogue entry for both directions, and `keyOf` gives the key by which other code
 * matches items.
 */
import { Code } from '#common/parameters/code';
import { Parse } from '#common/parameters/parse';
import type { ParameterDto } from '#common/records/catalogue/parameter';
import type { ParameterRequest, TelemetryItem } from '#desktop/hardwareInterop/contract/records';
import { parameterOf } from '../../demo/catalogue/parameters';
import type { ParameterValues } from '../../demo/devices';

export const USER_SUBSYSTEMS = 128;

/** "<subsystem>:<parameter>", where a user value's subsystem is 128 higher. */
export const keyOf = ({ subsystem, parameter }: ParameterRequest) => `${subsystem}:${parameter}`;
export const isUserItem = ({ subsystem }: ParameterRequest) => subsystem >= USER_SUBSYSTEMS;

/**
 * The remainder strips the user offset, so 134 and 6 share one coding.
 */
const codingOf = ({ subsystem, parameter }: ParameterRequest): ParameterDto =>
  parameterOf(subsystem % USER_SUBSYSTEMS, parameter);

/** The item with another display value, or with none. */
export function withValue({ subsystem, parameter }: ParameterRequest, value?: string | number): TelemetryItem {
  const coding = codingOf({ subsystem, parameter });
  // No value is stored as 0xff in the parameter's full length, because `writeParameters` compares
  // lengths with the stored item.
  const bytes = value === undefined ? new Uint8Array(coding.length ?? 0).fill(0xff) : Code.do(coding, String(value));
  return { subsystem, parameter, value: [...bytes], isInvalid: value === undefined };
}

/**
 * Keys without a matching item are ignored, so a device never gains a parameter. A key present
 * with undefined clears its item.
 */
export function withValues(items: TelemetryItem[], values: ParameterValues): TelemetryItem[] {
  return items.map((item) => (keyOf(item) in values ? withValue(item, values[keyOf(item)]) : item));
}

export function displayValue(item: TelemetryItem): string | undefined {
  return item.isInvalid ? undefined : Parse.do(codingOf(item), Uint8Array.from(item.value))?.toString();
}

export function asWritten({ subsystem, parameter, value }: TelemetryItem): TelemetryItem {
  // Validity is judged from the bytes; the sender's own `isInvalid` is disregarded.
  const isInvalid = !Parse.isConfigured(codingOf({ subsystem, parameter }).value, Uint8Array.from(value));
  return { subsystem, parameter, value, isInvalid };
}
