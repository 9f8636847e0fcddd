/*
 * Asks for a number of latest records and keeps the typed count within its range before writing it
 * to the shared form.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { clamp } from '#common/clamp';
import { maxLastRecords } from '../../../filters/filter-values';
import { FilterBaseComponent } from '../../base/filter-base.component';
import { PageFilterFrameComponent } from '../../base/page-filter-frame/page-filter-frame.component';

@Component({
  selector: 'quillmark-last-x-records-filter',
  imports: [MatInputModule, PageFilterFrameComponent, ReactiveFormsModule],
  templateUrl: './last-x-records-filter.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LastXRecordsFilterComponent extends FilterBaseComponent {
  protected readonly maxCount = maxLastRecords;

  protected correct(text: string): void {
    // Reads the leading whole number: `2.5` gives 2, `0` is raised to 1, and a count above the
    // maximum is lowered to it. Text without a number, such as an empty field, is written as null.
    const count = parseInt(text, 10);
    this.write(this.controlName(), Number.isNaN(count) ? null : clamp(count, 1, this.maxCount));
  }
}
