interface Timespan {
  startDate?: string | null;
  endDate?: string | null;
}

/** The one entry of a timeline that is valid at the instant; nothing when none or several are. */
export function getCurrentTimespan<Entry extends Timespan>(
  entries: readonly Entry[] | null | undefined,
  instant = new Date(),
): Entry | undefined {
  const valid = entries?.filter(
    ({ startDate, endDate }) =>
      startDate && new Date(startDate) <= instant && (!endDate || new Date(endDate) > instant),
  );
  return valid?.length === 1 ? valid[0] : undefined;
}
