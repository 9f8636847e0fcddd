/*
 * Sets up a DatatableComponent for tests and reads back what it draws. `showTable` does not
 * register `tableProviders` itself, so a test gives them to TestBed beforehand.
 */
import { provideHttpClient } from '@angular/common/http';
import { provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { AuthService } from '#web/core/auth/auth.service';
import { emitted, screenProviders, settle, texts } from '#web/shared/testing/screen';
import type { DatatableConfig } from '../config/datatable-config';
import { DatatableComponent } from '../datatable/datatable.component';

export const tableProviders = [
  ...screenProviders,
  provideHttpClient(),
  provideHttpClientTesting(),
  { provide: AuthService, useValue: { getUsername: () => 'demo' } },
];

/** Shows a table, with its cell components loaded. */
export async function showTable<Row>(
  config: Omit<DatatableConfig<Row>, 'uniqueId'>,
  data: readonly Row[],
  inputs: Record<string, unknown> = {},
) {
  // The fixture is created without inputs; they are set one by one below, before the wait for the
  // first stable state.
  const fixture = TestBed.createComponent(DatatableComponent<Row>);
  const pages = emitted(fixture.componentInstance.pageChanged);
  // Later entries win: a `data` or `datatableConfig` in `inputs` replaces the argument of that
  // name entirely, including the test's `uniqueId`.
  for (const [name, value] of Object.entries({ datatableConfig: { uniqueId: 'test', ...config }, data, ...inputs })) {
    fixture.componentRef.setInput(name, value);
  }
  await fixture.whenStable();
  await settle();
  return { fixture, table: fixture.componentInstance, pages };
}

/** The drawn texts of the configuration's column at that position. */
export function columnTexts(index: number): string[] {
  return texts(`td[data-col-idx="${index}"]`);
}
