import type { Change } from '../schema/change';

/** One logical change to the schema, with the name of the step that makes it in each series. */
export interface Revision {
  sqlite?: string;
  postgres?: string;
  changes: Change[];
}
