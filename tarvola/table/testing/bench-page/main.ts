// The page that the table's benchmark runs in.
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { AuthService } from '#web/core/auth/auth.service';
import { provideMaterialDefaults } from '#web/shared/theme/material-defaults';
import type { DatatableConfig } from '../../config/datatable-config';
import { DatatableComponent } from '../../datatable/datatable.component';
import { rowCollator } from '../../rows/sort-rows';

/**
 * Everything follows from the index, so each load gets the same data. Index 7, for example, is
 * named "Bison 5434", as 7 × 7919 = 55,433 and the remainder by 49,999 is 5434. Names therefore do
 * not start out sorted, and they mix upper case, lower case and an accented letter.
 */
const positions = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    id: index,
    name: `${['Wolf', 'lynx', 'Élan', 'Bison'][index % 4]} ${(index * 7919) % 49_999}`,
    idDevice: 40_000 + (index % 25),
    acquisitionTime: new Date(Date.UTC(2025, 0, 1) + index * 900_000).toISOString(),
    latitude: (52.4 + Math.sin(index) / 10).toFixed(6),
    longitude: (13.5 + Math.cos(index) / 10).toFixed(6),
    height: 40 + (index % 300),
    fixType: 'Validated 3D',
  }));

const rows = positions(50_000);
const config: DatatableConfig<(typeof rows)[number]> = {
  uniqueId: 'bench',
  columns: Object.keys(rows[0]).map((fieldName) => ({ fieldName })),
  sort: { internal: true },
  disablePagination: true,
};

@Component({
  selector: 'quillmark-root',
  imports: [DatatableComponent],
  template: '<table-datatable style="height: 100vh" [datatableConfig]="config" [data]="rows" />',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class BenchPageComponent {
  protected readonly config = config;
  protected readonly rows = rows;
}

/**
 * The promise is kept so that `measureSort` can wait for the application and drive its change
 * detection.
 */
const application = bootstrapApplication(BenchPageComponent, {
  providers: [provideMaterialDefaults(), { provide: AuthService, useValue: { getUsername: () => 'bench' } }],
});

/**
 * Takes the minimum, since interruptions can only lengthen a run. `work` has to be synchronous: a
 * promise would be timed just up to its return.
 */
function fastest(runs: number, work: () => unknown): number {
  const durations = Array.from({ length: runs }, () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  });
  return Math.min(...durations);
}

async function measureSort() {
  const started = await application;
  await started.whenStable();
  // Queries the page again at each call, because sorting may replace the row elements.
  const drawnRows = () => document.querySelectorAll<HTMLElement>('tr[data-row-idx]');
  // Ascending and descending; a third click would switch the sort off.
  const ours = fastest(2, () => {
    const before = drawnRows()[0].innerText;
    document.getElementById('table-header-name')?.click();
    // Runs change detection at once, so that the redraw falls inside the measured time. Reading
    // `innerText` afterwards brings in the layout too.
    started.tick();
    if (drawnRows()[0].innerText === before) throw new Error('The rows were not sorted');
  });
  // Guards the measurement: of the 50,000 rows, fewer than 150 may be in the page at a time.
  if (drawnRows().length >= 150) throw new Error(`${drawnRows().length} rows are in the page`);
  // The floor is the bare sort of the same names with the table's collator, without any drawing.
  // `toSorted` copies, so the second run starts from the same unsorted rows.
  return { ours, floor: fastest(2, () => rows.toSorted((one, other) => rowCollator.compare(one.name, other.name))) };
}

// Names in a module are not global, so this is what lets a script outside it call the function.
Object.assign(window, { measureSort });
