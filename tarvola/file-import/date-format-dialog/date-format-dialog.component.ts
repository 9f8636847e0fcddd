/*
 * Asks the user which date format a file uses and closes with that choice as its result; the
 * template holds the choices, and the class adds nothing to the shared dialog base.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import type { DateFormat } from '../adjust-events';

@Component({
  selector: 'desktop-date-format-dialog',
  imports: [CardComponent, MatButtonModule],
  templateUrl: './date-format-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DateFormatDialogComponent extends DialogContent<undefined, DateFormat> {}
