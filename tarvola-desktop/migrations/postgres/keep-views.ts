import { quote } from '../schema/sql-text';

/**
 * One statement that makes the change to the table although views read it, which PostgreSQL would refuse. The views of
 * those who look at their data with other programs are taken away before, and put back with their owners and grants.
 */
export const keepingViews = (table: string, change: string): string => `
DO $$
DECLARE
  removal text;
  restoration text;
BEGIN
  WITH RECURSIVE reader AS (
    SELECT '${quote(table)}'::regclass::oid AS id, 0 AS depth
    UNION
    SELECT ev_class, depth + 1 FROM reader
    JOIN pg_depend ON refobjid = id AND classid = 'pg_rewrite'::regclass
    JOIN pg_rewrite ON pg_rewrite.oid = objid AND ev_class <> id
  ), found AS (
    SELECT id, max(depth) AS depth, id::regclass AS name FROM reader WHERE depth > 0 GROUP BY id
  ), view AS (
    SELECT *, CASE relkind WHEN 'm' THEN 'MATERIALIZED VIEW' ELSE 'VIEW' END AS kind,
      'WITH (' || array_to_string(reloptions, ', ') || ')' AS options
    FROM found JOIN pg_class ON oid = id
  )
  SELECT
    string_agg(format('DROP %s %s;', kind, name), ' ' ORDER BY depth DESC),
    string_agg(concat_ws(' ',
      format('CREATE %s %s %s AS %s', kind, name, options, pg_get_viewdef(id)),
      (SELECT string_agg(pg_get_indexdef(indexrelid) || ';', ' ') FROM pg_index WHERE indrelid = id),
      (SELECT string_agg(format('GRANT %s ON %s TO %s;', privilege_type, name,
        CASE grantee WHEN 0 THEN 'PUBLIC' ELSE quote_ident(pg_get_userbyid(grantee)) END), ' ') FROM aclexplode(relacl)),
      format('ALTER TABLE %s OWNER TO %I;', name, pg_get_userbyid(relowner))
    ), ' ' ORDER BY depth)
  INTO removal, restoration FROM view;
  EXECUTE coalesce(removal, '');
  ${change};
  EXECUTE coalesce(restoration, '');
END $$`;
