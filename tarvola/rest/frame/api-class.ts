import type { HttpEvent, HttpResponse } from '@angular/common/http';
import type { Observable } from 'rxjs';
import { ApiBaseService, type Observe, type TrailingArguments } from './api-base.service';
import type { ApiPackage } from './api-package';
import type { Operation, OperationTable } from './operation';
import type { ArgumentsOf } from './parameters';

interface Observed<Result> {
  body: Result;
  response: HttpResponse<Result>;
  events: HttpEvent<Result>;
}

// One generic signature in place of overloads, so that a class picked from a holder by key stays callable.
type Method<Row> =
  Row extends Operation<infer Parameters, infer Result>
    ? <Mode extends Observe = 'body'>(
        ...args: [...ArgumentsOf<Parameters>, ...TrailingArguments<Mode>]
      ) => Observable<Observed<Result>[NoInfer<Mode>]>
    : never;

export type Methods<Table> = { [Name in keyof Table]: Method<Table[Name]> };

/** What can be read from an API class without creating it. */
export interface ApiClassDescription<Table extends OperationTable = OperationTable> {
  readonly owner: ApiPackage;
  readonly operations: Table;
}

export interface ApiClass<Table extends OperationTable> extends ApiClassDescription<Table> {
  new (): ApiBaseService & Methods<Table>;
}

/** The base of an injectable API class: it has one method for each row of the table. */
export function apiClass<Table extends OperationTable>(owner: ApiPackage, operations: Table): ApiClass<Table>;
export function apiClass(owner: ApiPackage, operations: OperationTable): ApiClassDescription {
  return class extends ApiBaseService {
    static readonly owner = owner;
    static readonly operations = operations;

    constructor() {
      super(owner);
      for (const [name, operation] of Object.entries(operations)) {
        const method = (...args: unknown[]) => {
          // The signature in `Method` has checked what follows the operation's own arguments.
          const trailing = args.slice(operation.parameters.length) as TrailingArguments;
          return this.send(name, operation, args, ...trailing);
        };
        Object.assign(this, { [name]: method });
      }
    }
  };
}
