import { memberOf } from '#web/shared/objects/member-of';

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** The devices that a dialog is about, going by the data that it was opened with. */
export function extractDialogDeviceIds(data: unknown): number[] {
  const candidates = [
    listOf(data).flatMap((request) => listOf(memberOf(request, 'ids'))),
    [memberOf(data, 'deviceId')],
    listOf(memberOf(data, 'selectedCollarIds')),
    listOf(memberOf(data, 'collars')).map((collar) => memberOf(collar, 'id')),
  ];
  return candidates.map((ids) => ids.filter((id) => typeof id === 'number')).find((ids) => ids.length > 0) ?? [];
}
