import type { DrPathSegment, PathLine } from './path-line';

/** What the map shows of one session, and what trackplay moves along. */
export interface CollarTrack {
  /** Holds an animal's name, which other users can set: never put it into markup. */
  collarLabel: string;
  collarColor: string;
  /** False for the selected session. */
  isCompare: boolean;
  lines: readonly PathLine[];
  /** Of all lines, in time order. */
  segments: readonly DrPathSegment[];
}
