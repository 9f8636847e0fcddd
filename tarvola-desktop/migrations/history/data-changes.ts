import { byKind, statement } from '../schema/change';

const setDuration = (milliseconds: string) =>
  statement(`
    UPDATE "motion_session_entity" SET "duration" = ${milliseconds}
    WHERE "startDate" IS NOT NULL AND "endDate" IS NOT NULL`);

/** SQLite counts whole seconds, and leaves NULL where it cannot read a date. */
export const fillSessionDurations = byKind({
  sqlite: setDuration(`CAST((strftime('%s', "endDate") - strftime('%s', "startDate")) * 1000 AS integer)`),
  postgres: setDuration(`(EXTRACT(EPOCH FROM ("endDate"::timestamp - "startDate"::timestamp)) * 1000)::bigint`),
});

// `downloadTs` counts milliseconds and `insertTs` microseconds. The sub-queries do not refer to the activity row,
// so each runs once, however many rows there are.
const swapQuery = `
  UPDATE "activity_entity" SET "activity1" = "activity2", "activity2" = "activity1"
  WHERE "downloadTs" IS NOT NULL
    AND ("idData" IS NULL OR "downloadTs" * 1000 < "insertTs")
    AND (
      'collar_' || "idDevice" IN (
        SELECT device."id" FROM "device_entity" device
        JOIN "device_type_entity" deviceType ON deviceType."id" = device."deviceTypeId"
        WHERE deviceType."activityChannelOrientations" LIKE '%"x":"CHANNEL_2"%'
      )
      OR "idDevice" IN (SELECT DISTINCT "idDevice" FROM "position_entity" WHERE "activity" IS NOT NULL)
      OR "idDevice" IN (SELECT "collarId" FROM "motion_bin_entity")
    )`;

/** Touches only rows that were read from the collar before the cloud had them. The swap is its own inverse. */
export const swapLocalActivityChannels = statement(swapQuery, swapQuery);

/** A finished calibration has a segment for each pair of its fixes. The rows only ever live in the SQLite file. */
export const fillFixTimes = byKind({
  sqlite: statement(`
    UPDATE "dr_calibration_entity" SET "fixTimesJson" = (
      SELECT json_group_array("time") FROM (
        SELECT "startDate" AS "time" FROM "dr_data_entity" WHERE "calibrationId" = "dr_calibration_entity"."id"
        UNION SELECT "endDate" FROM "dr_data_entity" WHERE "calibrationId" = "dr_calibration_entity"."id"
        ORDER BY 1
      ) HAVING count(*) = "numberOfPositions"
    )`),
});
