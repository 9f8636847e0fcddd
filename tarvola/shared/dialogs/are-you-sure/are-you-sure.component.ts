/*
 * Dialog content that receives one text and whose only confirming result is `true`; closing it
 * with false or without a result reaches the opener as a cancel.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '../../components/card/card.component';
import { DialogActionsComponent } from '../../components/dialog-actions/dialog-actions.component';
import { DialogContent } from '../../dialog/dialog-content';

@Component({
  selector: 'quillmark-are-you-sure',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './are-you-sure.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AreYouSureComponent extends DialogContent<{ text: string }, true> {}
