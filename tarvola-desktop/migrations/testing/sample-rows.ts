import { type StoredColumn, storedSchema, type StoredTable } from './stored-schema';
import type { Row, TestDatabase } from './test-database';

/** Gives every table one row without a NULL in it. All keys are 1, so every reference finds its row. */
export async function fillEveryTable(database: TestDatabase): Promise<void> {
  const schema = await storedSchema(database);
  const visited = new Set<string>();

  async function fill(name: string): Promise<void> {
    if (visited.has(name)) {
      return;
    }
    visited.add(name);
    const table = schema[name];
    for (const [, referenced] of table.definition.join().matchAll(/REFERENCES "?(\w+)/g)) {
      await fill(referenced);
    }
    const values = table.columns.map((column, place) => [column.name, sampleValue(table, column, place)]);
    await database.insert(name, Object.fromEntries(values));
  }

  for (const name of Object.keys(schema)) {
    await fill(name);
  }
}

export async function allRows(database: TestDatabase): Promise<Record<string, Row[]>> {
  const rows: Record<string, Row[]> = {};
  for (const name of Object.keys(await storedSchema(database))) {
    rows[name] = await database.query(`select * from "${name}"`);
  }
  return rows;
}

/** Values differ from column to column, so that a copy into the wrong one shows. */
function sampleValue(table: StoredTable, { name, type }: StoredColumn, place: number): unknown {
  const isKey = table.definition.some((line) => line.includes(' KEY') && new RegExp(`\\b${name}\\b`).test(line));
  if (type === 'blob' || type === 'bytea') {
    return Buffer.from([place, 0, 255]);
  }
  if (isKey || type === 'boolean') {
    return '1';
  }
  if (/text|var/.test(type)) {
    return name.endsWith('Date') ? new Date(place * 1000).toISOString() : name;
  }
  return 100 + place;
}
