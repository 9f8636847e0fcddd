/*
 * Keeps the connection form's settings in local storage between visits.
 */
import type { PostgresConnectionDto } from '#common/records/desktop';

const key = 'postgresFormData';

type Remembered = Partial<Omit<PostgresConnectionDto, 'password'>>;

/** The PostgreSQL settings last submitted, never with the password. */
export const rememberedForm = {
  read(): Remembered {
    try {
      // A missing entry and a stored `null` both give an empty object, so callers can destructure
      // the result.
      return JSON.parse(localStorage.getItem(key) ?? '{}') ?? {};
    } catch {
      return {};
    }
  },

  write({ host, port, database, username }: PostgresConnectionDto): void {
    localStorage.setItem(key, JSON.stringify({ host, port, database, username }));
  },
};
