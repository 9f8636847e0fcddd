import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** Tells the parts of one table that it now shows other rows: another page, search or filter. */
@Injectable()
export class DatatableContextService {
  private readonly changes = new Subject<void>();

  readonly contextChanged$ = this.changes.asObservable();

  notifyContextChanged(): void {
    this.changes.next();
  }
}
