/*
 * Compares the device id read from a return's text with the identified one, and splits the text
 * around the id so that it can be displayed separately.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';

/** The description of a return, with the device id that was read from it set apart. */
@Component({
  selector: 'table-datatable-rma-description',
  imports: [MatIconModule, MatTooltipModule],
  templateUrl: './datatable-rma-description.component.html',
  styleUrl: '../../shared/cell.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableRmaDescriptionComponent {
  readonly description = input<string | null>();
  readonly performanceDescription = input<string | null>();
  readonly parsedDeviceId = input<number | null>();
  readonly identifiedDeviceId = input<number | null>();
  readonly isInvalid = input<boolean>();

  protected readonly isWarning = computed(() => {
    const parsed = this.parsedDeviceId();
    const identified = this.identifiedDeviceId();
    // Two different ids give a warning, but a missing one leaves nothing to compare; isInvalid
    // warns by itself.
    return this.isInvalid() || (parsed != null && identified != null && parsed !== identified);
  });

  protected readonly parts = computed(() => {
    const text = this.description() ?? '';
    // Null and 0 both become an empty string, which skips the search.
    const id = String(this.parsedDeviceId() || '');
    const start = id ? text.indexOf(id) : -1;
    // "Collar 123 broken" with id 123 gives "Collar ", "123" and " broken". An id that is not in
    // the text gives undefined.
    return start < 0 ? undefined : { before: text.slice(0, start), id, after: text.slice(start + id.length) };
  });
}
