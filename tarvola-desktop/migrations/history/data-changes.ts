import { byKind, inOrder, statement } from '../schema/change';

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

const isOldEdit = `"action" = 'update' AND "dtoString" LIKE '%"formerly":%'`;

// A record told what its changed fields held before, and a group's members with them. Now an edit says what they are,
// and which members have come and gone.
const toEdit = {
  sqlite(table: string): string {
    const members = (path: string) => `json_each(coalesce("dtoString" ->> '$.${path}', '[]'))`;
    const membersOnlyIn = (one: string, other: string) => `
      (SELECT json_group_array("value") FROM ${members(one)} WHERE "value" NOT IN (SELECT "value" FROM ${members(other)}))`;
    const changed = `json_each("dtoString", '$.formerly')`;
    return `
      UPDATE "${table}" SET "dtoString" = json_set(json_remove("dtoString", '$.formerly'), '$.edit', json((
        SELECT json_group_object("name", json("content")) FROM (
          SELECT "key" AS "name", coalesce("dtoString" -> "key", 'null') AS "content" FROM ${changed} WHERE "key" <> 'membersIds'
          UNION ALL SELECT 'addedMembers', ${membersOnlyIn('membersIds', 'formerly.membersIds')} FROM ${changed} WHERE "key" = 'membersIds'
          UNION ALL SELECT 'removedMembers', ${membersOnlyIn('formerly.membersIds', 'membersIds')} FROM ${changed} WHERE "key" = 'membersIds'
        )
      )))
      WHERE ${isOldEdit}`;
  },
  postgres(table: string): string {
    const record = '"dtoString"::jsonb';
    const members = (path: string) => `coalesce(nullif(${record} #> '{${path}}', 'null'), '[]')`;
    const membersOnlyIn = (one: string, other: string) => `
      (SELECT coalesce(jsonb_agg("member"), '[]') FROM jsonb_array_elements(${members(one)}) "list" ("member") WHERE NOT ${members(other)} @> "member")`;
    const changed = `jsonb_object_keys(${record} -> 'formerly') "list" ("key")`;
    return `
      UPDATE "${table}" SET "dtoString" = (${record} - 'formerly') || jsonb_build_object('edit', (
        SELECT coalesce(jsonb_object_agg("name", "content"), '{}') FROM (
          SELECT "key" AS "name", coalesce(${record} -> "key", 'null') AS "content" FROM ${changed} WHERE "key" <> 'membersIds'
          UNION ALL SELECT 'addedMembers', ${membersOnlyIn('membersIds', 'formerly,membersIds')} FROM ${changed} WHERE "key" = 'membersIds'
          UNION ALL SELECT 'removedMembers', ${membersOnlyIn('formerly,membersIds', 'membersIds')} FROM ${changed} WHERE "key" = 'membersIds'
        ) "changes"
      ))
      WHERE ${isOldEdit}`;
  },
};

/** The user's own rows, whose earlier content was kept in the queue, now go out whole. */
export const convertQueuedEdits = inOrder(
  statement(`DELETE FROM "item_upload_entity" WHERE "action" = 'keepFormer'`),
  byKind({
    sqlite: inOrder(
      statement(toEdit.sqlite('item_upload_entity')),
      statement(toEdit.sqlite('deployment_upload_entity')),
    ),
    postgres: inOrder(
      statement(toEdit.postgres('item_upload_entity')),
      statement(toEdit.postgres('deployment_upload_entity')),
    ),
  }),
);
