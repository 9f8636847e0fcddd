/*
 * Flattens the api classes of seven groups into one ordered list of operations with name, method
 * and full path, and derives the union of their names as a type. entriesOf turns a group into
 * sorted entries, and literalsFirst then moves templates behind the paths they would hide. The
 * lookup in find-api-operation.ts depends on that order because it stops at the first match.
 */
import { apiClasses as dsApi } from '../device-storage/holders';
import type { ApiClassDescription } from '../frame/api-class';
import type { HttpMethod } from '../frame/operation';
import * as pyxApi from '../orders/customer';
import { apiClasses as uploadCollectorApi } from '../upload-collector/holders';
import { apiClasses as userApi } from '../user/holders';
import { apiClasses as webClasses } from '../web/holders';
import { httpApi, selectionApi } from './clientless-operations';
import { templatePattern } from './path-template';

export interface ApiOperation {
  /** `<package>.<Api>.<operation>` */
  readonly name: string;
  readonly method: HttpMethod;
  /** The template, base path included. */
  readonly path: string;
}

// The service names this one group in the singular.
const { Separations: Separation, ...otherWebClasses } = webClasses;
const webApi = { ...otherWebClasses, Separation };

/**
 * The keys become the first part of each operation name, and their order is the order in which the
 * groups are searched.
 */
const groups = { dsApi, httpApi, pyxApi, uploadCollectorApi, userApi, selectionApi, webApi };
type Groups = typeof groups;

/**
 * Builds the names of one group as literal types, for example pyxApi.RmaCustomer.getRmas. A member
 * without operations yields never and so drops out of the union.
 */
type NamesOf<Group extends keyof Groups> = {
  [Api in keyof Groups[Group] & string]: Groups[Group][Api] extends { operations: infer Table }
    ? `${Group}.${Api}.${keyof Table & string}`
    : never;
}[keyof Groups[Group] & string];

export type ApiOperationName = { [Group in keyof Groups]: NamesOf<Group> }[keyof Groups];

/**
 * Joins the default base path with the template, so getRmas stands as /pyx-api/rmas. A base path
 * provided through a token has no effect here.
 */
function entriesOf(group: string, classes: Record<string, ApiClassDescription>): ApiOperation[] {
  return Object.entries(classes)
    .flatMap(([api, { owner, operations }]) =>
      Object.entries(operations).map(([operation, { method, path }]) => ({
        name: `${group}.${api}.${operation}`,
        method,
        path: owner.defaultBasePath + path,
      })),
    )
    .sort((a, b) => (a.name < b.name ? -1 : 1));
}

/** The lookup takes the first match, so `/collars/{id}` has to stand behind `/collars/dashboard`. */
function literalsFirst(entries: readonly ApiOperation[]): ApiOperation[] {
  const ordered = [...entries];
  for (const entry of entries.filter(({ path }) => path.includes('{'))) {
    const pattern = templatePattern(entry.path);
    // A template's pattern matches the template itself, so the index is never -1 and never lies
    // before the entry.
    const lastMatch = ordered.findLastIndex(({ method, path }) => method === entry.method && pattern.test(path));
    ordered.splice(ordered.indexOf(entry), 1);
    // Removing the entry has shifted the later ones down by one, so lastMatch now points just
    // behind the last match. With the entry at 0 and its last match at 2, that match moves to 1
    // and the entry goes in at 2. If it matched only itself, it returns to its old place.
    ordered.splice(lastMatch, 0, entry);
  }
  return ordered;
}

/** Every operation that a request can be recognised as, in the order in which the lookup tries them. */
export const apiOperations: readonly ApiOperation[] = Object.entries(groups).flatMap(([group, classes]) =>
  literalsFirst(entriesOf(group, classes)),
);
