import { Injectable } from '@angular/core';
import { MatPaginatorIntl } from '@angular/material/paginator';

/** The `dataCount` of a table whose server does not count its rows. */
export const unknownDataCount = Number.MAX_SAFE_INTEGER;

@Injectable()
export class DatatablePaginatorLabels extends MatPaginatorIntl {
  constructor() {
    super();
    const standardLabel = this.getRangeLabel;
    this.getRangeLabel = (page, pageSize, length) =>
      standardLabel(page, pageSize, length).replace(`of ${unknownDataCount}`, 'of unknown');
  }
}
