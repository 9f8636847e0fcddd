/*
 * Ties the life of the view-model's session to the life of this component. The host component
 * provides the view-model, and this one starts it on initialization and ends it on destruction. In
 * between, the recipients and the editor work on the same instance.
 */
import { ChangeDetectionStrategy, Component, inject, model, type OnDestroy, type OnInit } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import { OfflineAlertComponent } from '#web/core/desktop/offline-alert/offline-alert.component';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { CommandEditorComponent } from '../editor/command-editor.component';
import { CommandRecipientsComponent } from '../recipients/command-recipients.component';
import { REMOTE_COMMAND_MODAL_SERVICE } from '../remote-command-modal-view-model';

/** The body of the remote-command dialog. It only presents the view-model that its host provides. */
@Component({
  selector: 'rc-generic-remote-commands-modal',
  imports: [
    AlertComponent,
    CardComponent,
    CommandEditorComponent,
    CommandRecipientsComponent,
    MatButtonModule,
    MatButtonToggleModule,
    MatIconModule,
    MatProgressSpinnerModule,
    MatTooltipModule,
    OfflineAlertComponent,
  ],
  templateUrl: './generic-remote-commands-modal.component.html',
  styleUrl: './generic-remote-commands-modal.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GenericRemoteCommandsModalComponent implements OnInit, OnDestroy {
  /** Whether the calendars show, for all schedule tabs. */
  readonly showPreview = model(true);

  protected readonly viewModel = inject(REMOTE_COMMAND_MODAL_SERVICE);
  protected readonly builder = this.viewModel.builder;

  /**
   * Starts the session: `init` loads the given content into the editing services and then selects
   * the collars. The view-model's constructor does not do this itself.
   */
  ngOnInit(): void {
    this.viewModel.init();
  }

  /**
   * Angular does not call a provider's `destroy` by itself, so this call is needed. Without it the
   * validation would go on running, and the shared services would keep this dialog's collars,
   * edits and open flag.
   */
  ngOnDestroy(): void {
    this.viewModel.destroy();
  }
}
