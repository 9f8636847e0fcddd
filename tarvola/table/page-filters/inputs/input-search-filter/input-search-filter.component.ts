/*
 * Gives the base filter a template with a Material input and adds no logic of its own; whatever
 * the filter does beyond the template is inherited from `FilterBaseComponent`.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { FilterBaseComponent } from '../../base/filter-base.component';
import { PageFilterFrameComponent } from '../../base/page-filter-frame/page-filter-frame.component';

@Component({
  selector: 'quillmark-input-search-filter',
  imports: [MatInputModule, PageFilterFrameComponent, ReactiveFormsModule],
  templateUrl: './input-search-filter.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InputSearchFilterComponent extends FilterBaseComponent {}
