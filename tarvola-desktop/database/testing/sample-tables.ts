/*
 * Declares a few row classes and creates the tables that match them, so that statement builders
 * can be tested without the real schema. The decorators describe columns and relations, and the
 * static methods name those that syncing and joining use. Classes and `create table` texts are
 * written separately, so a changed column has to be changed in both.
 */
import { sql } from 'kysely';
import { BelongsTo, Column, ManyToMany, Table } from '../schema/decorators';
import { sourceOf } from '../source/sources';

@Table('species')
export class Species {
  @Column('text') id!: string;
  @Column('text') name?: string;
  @Column('boolean') isDeleted = false;

  static syncColumns() {
    return ['name', 'isDeleted'];
  }
}

@Table('sighting')
export class Sighting {
  @Column('integer', { generated: true }) id?: number;
  @Column('integer') birdId!: number;
  @Column('binary') photo?: Uint8Array;
}

@Table('bird')
export class Bird {
  @Column('integer') id!: number;
  @Column('text') userEmail?: string;
  @Column('text') name?: string;
  @Column('integer') ringedAt?: number;
  @Column('boolean') isAdult?: boolean;
  @Column('text') speciesId?: string;
  @BelongsTo(() => Species, 'speciesId') species?: Species;

  static primaryKeys() {
    return ['id'];
  }

  static syncColumns() {
    return ['name'];
  }

  static joinColumns() {
    return ['species'];
  }
}

@Table('flock')
export class Flock {
  @Column('integer') id!: number;
  @ManyToMany(() => Bird, { table: 'flock_birds', ownColumn: 'flockId', targetColumn: 'birdId' }) members?: Bird[];

  /**
   * The dotted path goes on from the joined birds to the species of each.
   */
  static joinColumns() {
    return ['members', 'members.species'];
  }

  static relationColumn() {
    return 'members';
  }
}

/**
 * The constructor runs first, so a default such as `isDeleted = false` holds unless `fields` names
 * that column.
 */
export function make<Row extends object>(rowClass: new () => Row, fields: Partial<Row>): Row {
  return Object.assign(new rowClass(), fields);
}

/** A small schema with every kind of column and relation, for the tests of the statement builders. */
export async function createSampleTables(): Promise<void> {
  const { db, kind } = sourceOf();
  // SQLite numbers an `integer primary key` by itself; PostgreSQL needs `serial` for that.
  const [generated, binary] = kind === 'sqlite' ? ['integer', 'blob'] : ['serial', 'bytea'];
  // A table comes after those it references: `species` before `bird`, `bird` before `flock_birds`.
  // The quotes keep PostgreSQL from folding names such as `speciesId` to lower case.
  const tables = [
    'species (id varchar primary key, name varchar, "isDeleted" boolean)',
    `bird (id integer primary key, "userEmail" varchar, name varchar, "ringedAt" bigint, "isAdult" boolean,
      "speciesId" varchar references species (id))`,
    `sighting (id ${generated} primary key, "birdId" integer not null, photo ${binary})`,
    'flock (id integer primary key)',
    'flock_birds ("flockId" integer, "birdId" integer references bird (id), primary key ("flockId", "birdId"))',
  ];
  for (const table of tables) {
    await sql.raw(`create table ${table}`).execute(db);
  }
}
