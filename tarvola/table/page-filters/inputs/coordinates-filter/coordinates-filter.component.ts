/*
 * Shows a minimum and a maximum field for each coordinate axis and corrects what is typed into
 * them. On init it adds the axis validators to the shared form, and the error matchers then read
 * the results from that form.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { FilterBaseComponent } from '../../base/filter-base.component';
import { PageFilterFrameComponent } from '../../base/page-filter-frame/page-filter-frame.component';
import { coordinateAxes, type CoordinateAxis, correctCoordinate, horizontalAxes } from './coordinate-axes';

/** A box of latitude, longitude and altitude. Its errors are only shown: they do not stop the form. */
@Component({
  selector: 'quillmark-coordinates-filter',
  imports: [MatInputModule, PageFilterFrameComponent, ReactiveFormsModule],
  templateUrl: './coordinates-filter.component.html',
  styleUrl: './coordinates-filter.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CoordinatesFilterComponent extends FilterBaseComponent {
  /**
   * Virtual fences have no altitude, so that page gets two rows instead of three.
   */
  protected readonly rows = computed(() =>
    (this.pageName() === 'VirtualFence' ? horizontalAxes : coordinateAxes).map((axis) => {
      // Asks the form and not the control, since the order error is set on the form.
      const isErrorState = () => [axis.orderError, axis.maxError].some((error) => this.filtersForm().hasError(error));
      return { axis, maxMatcher: { isErrorState } };
    }),
  );

  override ngOnInit(): void {
    super.ngOnInit();
    const form = this.filtersForm();
    // All three axes are registered, even where altitude is not shown.
    for (const { minField, maxField, textValidators, validator } of coordinateAxes) {
      form.addValidators(validator);
      for (const field of [minField, maxField]) {
        form.get(field)?.addValidators(textValidators);
        // New validators do not run until the value is checked again. Without events, this check
        // does not look like a change by the user.
        form.get(field)?.updateValueAndValidity({ emitEvent: false });
      }
    }
  }

  protected correct(field: string, element: HTMLInputElement, axis: CoordinateAxis): void {
    const corrected = correctCoordinate(element.value, axis);
    // Acceptable text is left alone. Out-of-range text such as `95` for a latitude is written back
    // as 90.
    if (corrected !== element.value) this.write(field, corrected);
  }
}
