/*
 * Dialog content that puts a title and a body text before the user; it deletes nothing itself, so
 * the opener has to do that when `true` comes back.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '../../components/card/card.component';
import { DialogActionsComponent } from '../../components/dialog-actions/dialog-actions.component';
import { DialogContent } from '../../dialog/dialog-content';

@Component({
  selector: 'quillmark-confirm-delete',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './confirm-delete.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmDeleteComponent extends DialogContent<{ title: string; bodyText: string }, true> {}
