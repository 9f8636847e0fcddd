import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import type { RemoteCommandModalData } from '#web/core/desktop/remote-command-modal-data';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { GenericRemoteCommandsModalComponent } from '../generic-modal/generic-remote-commands-modal.component';
import { REMOTE_COMMAND_MODAL_SERVICE } from '../remote-command-modal-view-model';
import { CustomerRemoteCommandModalService } from './customer-remote-command-modal.service';

/** The remote-command dialog, to be opened wider and tall. Its result is the commands that the cloud has created. */
@Component({
  selector: 'quillmark-customer-remote-command-modal',
  imports: [GenericRemoteCommandsModalComponent],
  providers: [{ provide: REMOTE_COMMAND_MODAL_SERVICE, useClass: CustomerRemoteCommandModalService }],
  template: '<rc-generic-remote-commands-modal />',
  host: { style: 'display: contents' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomerRemoteCommandModalComponent extends DialogContent<RemoteCommandModalData, CustomerCommandDto[]> {}
