import { quote } from '../schema/sql-text';

/** The code with which a change fails that has to wait for another account. */
export const HELD_UP = 'WAIT1';

/**
 * One statement that changes these columns although views read them, which PostgreSQL would refuse. The views of those
 * who look at their data with other programs are taken away before, and put back with their owners and grants. Only
 * their owner could put back the views of another account, and only its owner changes a table.
 */
export const keepingViews = (table: string, columns: readonly string[], change: string): string => `
DO $$
DECLARE
  obstacles text;
  removal text;
  restoration text;
BEGIN
  WITH RECURSIVE reader AS (
    SELECT attrelid AS id, attnum::integer AS part, 0 AS depth FROM pg_attribute
    WHERE attrelid = '${quote(table)}'::regclass AND attname IN (${columns.map((name) => `'${name}'`).join(', ')})
    UNION
    SELECT ev_class, NULL, depth + 1 FROM reader
    JOIN pg_depend ON refobjid = id AND refobjsubid = coalesce(part, refobjsubid) AND classid = 'pg_rewrite'::regclass
    JOIN pg_rewrite ON pg_rewrite.oid = objid AND ev_class <> id
  ), found AS (
    SELECT id, max(depth) AS depth, id::regclass AS name FROM reader WHERE depth > 0 GROUP BY id
  ), view AS (
    SELECT *, CASE relkind WHEN 'm' THEN 'MATERIALIZED VIEW' ELSE 'VIEW' END AS kind,
      'WITH (' || array_to_string(reloptions, ', ') || ')' AS options
    FROM found JOIN pg_class ON oid = id
  )
  SELECT
    string_agg(format('%s of %s', name, pg_get_userbyid(relowner)), ', ')
      FILTER (WHERE NOT pg_has_role(relowner, 'MEMBER')),
    string_agg(format('DROP %s %s;', kind, name), ' ' ORDER BY depth DESC),
    string_agg(concat_ws(' ',
      format('CREATE %s %s %s AS %s', kind, name, options, pg_get_viewdef(id)),
      (SELECT string_agg(pg_get_indexdef(indexrelid) || ';', ' ') FROM pg_index WHERE indrelid = id),
      (SELECT string_agg(format('GRANT %s ON %s TO %s;', privilege_type, name,
        CASE grantee WHEN 0 THEN 'PUBLIC' ELSE quote_ident(pg_get_userbyid(grantee)) END), ' ') FROM aclexplode(relacl)),
      format('ALTER TABLE %s OWNER TO %I;', name, pg_get_userbyid(relowner))
    ), ' ' ORDER BY depth)
  INTO obstacles, removal, restoration FROM view;
  IF obstacles IS NOT NULL THEN
    RAISE EXCEPTION 'These views read columns of ${table} that change, and must be dropped first: %', obstacles
      USING ERRCODE = 'insufficient_privilege';
  END IF;
  EXECUTE coalesce(removal, '');
  ${change};
  EXECUTE coalesce(restoration, '');
EXCEPTION WHEN insufficient_privilege THEN
  RAISE EXCEPTION USING ERRCODE = '${HELD_UP}', MESSAGE = SQLERRM;
END $$`;
