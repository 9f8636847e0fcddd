/*
 * Shows the user's API keys in a table and handles their creation and removal. Loading starts in
 * the constructor's effect and repeats with each synchronisation, while creation and removal edit
 * the loaded rows directly. A created key arrives once in plain text; it goes into the banner
 * signal, apart from the rows, and is masked until the user reveals it.
 */
import { Clipboard } from '@angular/cdk/clipboard';
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { noop } from 'rxjs';
import type { ApiKeyDto, CreatedApiKeyDto } from '#common/records/account/api-key';
import { loadInto } from '#web/core/requests/load-into';
import { reloadable } from '#web/core/requests/reloadable';
import { DataChangesService } from '#web/items/cache/data-changes.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmDeleteComponent } from '#web/shared/dialogs/confirm-delete/confirm-delete.component';
import { Translator } from '#web/shared/format/translator';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { ApiTokenRestService } from '../api-token-rest.service';
import { CreateQuillmarkApiTokenDialogComponent } from '../create-dialog/create-quillmark-api-token-dialog.component';

/**
 * Shorter keys, and the state without a key, are masked with this many stars: a key of 10
 * characters shows 24 stars, one of 40 shows 40.
 */
const leastMaskLength = 24;

/** One calendar year from now; 29 February rolls over into March. */
function getExpiryLabel(): string {
  // The year is added in local time and the result is written in UTC. From 29 February 2028 the
  // date becomes 1 March 2029.
  const expiry = new Date();
  expiry.setFullYear(expiry.getFullYear() + 1);
  return expiry.toISOString();
}

/** Lists, creates and revokes the user's API keys. A new key lives in this view only, and goes with it. */
@Component({
  selector: 'quillmark-api-token',
  imports: [DatatableComponent, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './api-token.component.html',
  styleUrl: './api-token.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ApiTokenComponent {
  private readonly transport = inject(ApiTokenRestService);
  private readonly dialogService = inject(DialogService);
  protected readonly clipboard = inject(Clipboard);

  /**
   * Starts as an empty list, so the table can render before the first answer. Nothing is requested
   * until `load` is called.
   */
  protected readonly rows = reloadable<ApiKeyDto[]>(() => this.transport.getAll(), []);
  protected readonly isCreating = signal(false);
  /**
   * `undefined` means that there is no new key to show.
   */
  protected readonly createdTokenBanner = signal<string | undefined>(undefined);
  protected readonly isCreatedTokenVisible = signal(false);
  /**
   * Recomputed when either the key or its visibility changes. The template can show this value
   * without handling the plain key itself.
   */
  protected readonly createdTokenDisplay = computed(() => {
    const key = this.createdTokenBanner() ?? '';
    return this.isCreatedTokenVisible() ? key : '*'.repeat(Math.max(key.length, leastMaskLength));
  });

  protected readonly config: DatatableConfig<ApiKeyDto> = {
    uniqueId: 'quillmark-api-token',
    title: '',
    sort: { internal: true },
    // Rows are recognised by id, so they keep their identity when an update replaces the array.
    trackBy: (_index, { id }) => id,
    disableEditColumns: true,
    disableDragColumns: true,
    disablePagination: true,
    rowActions: [{ label: 'Delete', matIcon: 'delete', color: 'warn', onClick: (row) => this.confirmDeleteToken(row) }],
    columns: [
      { columnId: 1, fieldName: 'label', headerName: 'Token name', sticky: 'start', trim: 40 },
      {
        columnId: 2,
        fieldName: 'keySuffix',
        headerName: 'Key Suffix',
        // A suffix `a1b2` is shown as `...a1b2`, which hints that it is only the end of the key.
        translator: ({ keySuffix }) => (keySuffix ? `...${keySuffix}` : '-'),
      },
      {
        columnId: 3,
        fieldName: 'expiresAt',
        headerName: 'Expires At',
        // `||` and not `??`, so that an empty text from the formatter also becomes a dash.
        translator: ({ expiresAt }) => Translator.utcDate(expiresAt) || '-',
      },
    ],
  };

  constructor() {
    const { reloadCount } = inject(DataChangesService);
    // `reloadCount` is read only to make the effect depend on it. The first run does the initial
    // load, and each later change of the count loads again.
    effect(() => {
      reloadCount();
      this.rows.load();
    });
  }

  protected openNewToken(): void {
    this.dialogService.open(CreateQuillmarkApiTokenDialogComponent, {
      data: { title: 'Create API Key', message: 'Enter the Token name:', confirmText: 'Create' },
      config: { autoFocus: 'input' },
      // The expiry is worked out on confirmation, so time spent in the open dialog does not
      // shorten the year.
      afterConfirm: ({ label }) => {
        const creation = this.transport.create({ label, expiresAt: getExpiryLabel() });
        loadInto(creation, (created) => this.showCreated(created), this.isCreating);
      },
    });
  }

  /**
   * Taking `plainTextKey` out of the answer keeps it from entering the rows along with the other
   * fields.
   */
  private showCreated({ plainTextKey, ...entry }: CreatedApiKeyDto): void {
    // A row needs its id for tracking and removal, so without one the list is fetched again.
    // Otherwise the entry goes to the top, and a row with the same id is dropped first, so a
    // reload that already brought it causes no duplicate.
    if (entry.id == null) this.rows.load();
    else this.rows.update((rows) => [entry, ...rows.filter(({ id }) => id !== entry.id)]);
    if (!plainTextKey) return;
    this.createdTokenBanner.set(plainTextKey);
    // A new key starts masked even if the one before it had been revealed.
    this.isCreatedTokenVisible.set(false);
  }

  private confirmDeleteToken({ id, label }: ApiKeyDto): void {
    // Filters the rows as they are when the service answers, not as they were when the dialog
    // opened, so changes made in between survive.
    const drop = () => this.rows.update((rows) => rows.filter((row) => row.id !== id));
    this.dialogService.open(ConfirmDeleteComponent, {
      data: { title: 'Delete API Key', bodyText: `Are you sure you want to delete "${label || 'this token'}"?` },
      // The row goes only after the service has confirmed. On failure it stays, and `noop` keeps
      // RxJS from reporting an unhandled error.
      afterConfirm: () => this.transport.revoke(id).subscribe({ next: drop, error: noop }),
    });
  }
}
