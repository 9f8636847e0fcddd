export interface QueryRunner {
  query(statement: string): Promise<unknown>;
}

/** One step of the series of one kind of database. */
export interface Migration {
  /** `<Description><Sqlite or Postgres><timestamp>`. Databases record it, so a released name never changes. */
  name: string;
  up(queryRunner: QueryRunner): Promise<void>;
  /** The application never reverts a step. */
  down(queryRunner: QueryRunner): Promise<void>;
}

/** The milliseconds at the end of a step's name, which fix its place in the series. */
export const timestampOf = ({ name }: Migration): number => Number(name.slice(-13));
