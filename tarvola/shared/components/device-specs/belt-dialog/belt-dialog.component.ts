/*
 * Shows one belt in a card inside a dialog. The type argument fixes the data that the opener hands
 * over: the belt together with the id of its device.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { BeltDto } from '#common/records/items/device-build';
import { DialogContent } from '../../../dialog/dialog-content';
import { CardComponent } from '../../card/card.component';
import { BeltInfoComponent } from '../belt-info/belt-info.component';

@Component({
  selector: 'quillmark-belt-dialog',
  imports: [BeltInfoComponent, CardComponent],
  templateUrl: './belt-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BeltDialogComponent extends DialogContent<{ belt: BeltDto; idDevice: number }> {}
