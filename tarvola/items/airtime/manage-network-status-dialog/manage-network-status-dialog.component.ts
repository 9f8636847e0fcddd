import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatSelectModule } from '@angular/material/select';
import { finalize, type Observable } from 'rxjs';
import { failureMessage } from '#web/core/requests/failure-message';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { DialogService } from '#web/shared/dialog/dialog.service';
import {
  type ConfirmationData,
  ConfirmationDialogComponent,
} from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { activationTexts, consequenceText, deactivationTexts, type StatusRow, statusRows } from '../airtime-texts';
import type { NetworkStatusData } from '../network-status-data';

type Action = 'activate' | 'deactivate';

interface Flow {
  ids: number[];
  send: (ids: number[]) => Observable<unknown>;
  sendConfirmed: (ids: number[]) => Observable<unknown>;
  /** What to ask when the cloud's refusal only wants the user's agreement. */
  questionFor: (message: string) => ConfirmationData | false;
  failureText: string;
}

const summaryConfig: DatatableConfig<StatusRow> = {
  uniqueId: 'activate-airtimes-plan-summary',
  title: '',
  hideHeader: true,
  disablePagination: true,
  disableEditColumns: true,
  disableSort: true,
  columns: [
    { fieldName: 'label', headerName: 'Current Network Status' },
    { fieldName: 'count', headerName: 'Number of devices', cellHoverText: ({ ids }) => ids.join(', ') },
  ],
};

/** Switches the airtime of some devices on or off, and leads through the cloud's questions about fees. */
@Component({
  selector: 'table-manage-networkstatus-dialog',
  imports: [
    CardComponent,
    DatatableComponent,
    MatButtonModule,
    MatIconModule,
    MatProgressSpinnerModule,
    MatSelectModule,
  ],
  templateUrl: './manage-network-status-dialog.component.html',
  styleUrl: './manage-network-status-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ManageNetworkStatusDialogComponent extends DialogContent<
  NetworkStatusData,
  { success: true; ids: number[] }
> {
  private readonly dialogService = inject(DialogService);

  private readonly flows: Record<Action, Flow> = {
    activate: {
      ids: this.changeableIds(false),
      send: this.data.activate$,
      sendConfirmed: this.data.confirmActivate$,
      questionFor: (message) =>
        /one-time activation fee|monthly service fee/i.test(message) && {
          title: '(Re)Activation Fee Applies',
          message,
        },
      failureText: 'Activation failed',
    },
    deactivate: {
      ids: this.changeableIds(true),
      send: this.data.deactivate$,
      sendConfirmed: this.data.confirmDeactivate$,
      questionFor: (message) =>
        /please confirm/i.test(message) && {
          title: 'Deactivation Consequences',
          message: consequenceText(this.data),
          hideCancel: true,
        },
      failureText: 'Deactivation failed',
    },
  };

  protected readonly offersActivation = this.flows.activate.ids.length > 0;
  protected readonly offersDeactivation = this.flows.deactivate.ids.length > 0;
  protected readonly title =
    this.offersActivation === this.offersDeactivation
      ? 'Manage Network Status'
      : `${this.offersActivation ? 'Activate' : 'Deactivate'} Airtime Service`;
  protected readonly deactivateLabel = this.data.allGsmSelection ? 'Deactivate Permanently' : 'Deactivate';
  protected readonly singleDeviceTexts = this.offersDeactivation
    ? deactivationTexts(this.data)
    : activationTexts(this.data);
  protected readonly summaryConfig = summaryConfig;
  protected readonly summaryRows = statusRows(this.data);

  protected readonly isLoading = signal(false);
  protected readonly errorMessage = signal<string | undefined>(undefined);
  protected readonly selectedAction = signal<Action | undefined>(undefined);
  protected readonly isDeactivating = computed(
    () => this.offersDeactivation && (!this.offersActivation || this.selectedAction() === 'deactivate'),
  );

  protected cancel(): void {
    if (!this.isLoading()) this.close();
  }

  protected start(action: Action): void {
    const flow = this.flows[action];
    const showError = (message: string) => this.errorMessage.set(message || flow.failureText);
    this.errorMessage.set(undefined);
    this.send(flow.send, flow.ids, (message) => {
      const data = flow.questionFor(message);
      if (!data) return showError(message);
      this.dialogService.open(ConfirmationDialogComponent, {
        data,
        config: { width: '32rem' },
        afterConfirm: () => this.send(flow.sendConfirmed, flow.ids, showError),
      });
    });
  }

  private send(request: Flow['send'], ids: number[], onFailure: (message: string) => void): void {
    this.isLoading.set(true);
    request(ids)
      .pipe(finalize(() => this.isLoading.set(false)))
      .subscribe({
        next: () => this.close({ success: true, ids }),
        error: (failure: unknown) => onFailure(failureMessage(failure)),
      });
  }

  private changeableIds(activated: boolean): number[] {
    const { deviceIds, currentNetworkStatus, requestedNetworkStatusChange } = this.data;
    return deviceIds.filter(
      (id) => !requestedNetworkStatusChange.has(id) && (currentNetworkStatus.get(id) === 'ACTIVATED') === activated,
    );
  }
}
