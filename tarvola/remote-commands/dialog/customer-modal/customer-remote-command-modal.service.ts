/*
 * Sends what the shared editor holds and keeps track of what has gone out. A press of Send turns
 * the edits into commands, leaves out those already dispatched, and opens a confirmation whose
 * save step does the sending. Success makes the sent command the read-only baseline, while failure
 * leaves the editor open for another try. Drop-off releases take a separate route through their
 * own dialog, and both kinds of created commands form the result on closing. The questions about
 * sending, releasing and closing share one flag, so that they exclude each other.
 */
import { computed, ElementRef, inject, Injectable, signal } from '@angular/core';
import { MatDialogRef } from '@angular/material/dialog';
import { defer, first, from, type Observable, tap } from 'rxjs';
import type { CustomerCommandDto, CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { LoggedInUserService } from '#web/core/auth/logged-in-user.service';
import { allSettled } from '#web/core/requests/all-settled';
import { askBeforeEnding } from '#web/core/services/ending.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { ConfirmDeletionDialogComponent } from '#web/items/confirmations/confirm-deletion-dialog/confirm-deletion-dialog.component';
import { CreateShareDialogComponent } from '#web/items/shares/create-share-dialog/create-share-dialog.component';
import { isAtLeastDeviceManager } from '#web/items/shares/role-tests';
import { ShareService } from '#web/items/shares/share.service';
import { UserService } from '#web/items/user/user.service';
import { closeThrough } from '#web/shared/dialog/close-through';
import { fullScreenDialogConfig, resizeDialog, widerDialogConfig } from '#web/shared/dialog/dialog-sizes';
import { type DialogHandle, DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { CommandDispatch } from '../../command/command-dispatch';
import { DropoffConfirmationDialogComponent } from '../../command/drop-off/drop-off-confirmation-dialog/drop-off-confirmation-dialog.component';
import type { CollarShare } from '../../command/drop-off/drop-off-schedule/drop-off-schedule.component';
import { permanentEndDate, withPermanentEnd } from '../../command/permanent-end';
import type { RemoteCommandConfirmationData } from '../confirmation/confirmation-data';
import { RemoteCommandConfirmationDialogComponent } from '../confirmation/remote-command-confirmation-dialog.component';
import { FencePositions } from '../fence-positions';
import { RemoteCommandModalViewModel } from '../remote-command-modal-view-model';

const shareRights = { isAtLeastDeviceManager: false, showDeviceManager: true };

/** The dialog over the signed-in user's collars: it sends to the cloud, or hands the commands to a terminal. */
@Injectable()
export class CustomerRemoteCommandModalService extends RemoteCommandModalViewModel {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly dialogRef = inject<MatDialogRef<unknown>>(MatDialogRef);
  private readonly dialogService = inject(DialogService);
  private readonly cache = inject(ItemEntityServices);
  private readonly shareService = inject(ShareService);
  private readonly userService = inject(UserService);
  private readonly loggedInUser = inject(LoggedInUserService);

  private readonly dispatch = new CommandDispatch('The command successfully sent to the device');
  /**
   * Drop-off releases are kept apart from `dispatch`, which knows only the commands sent through
   * it. `sentCommands` joins the two.
   */
  private readonly releases = signal<CustomerCommandDto[]>([]);
  /**
   * A plain field is enough, because only the handlers of this class read it and no computed value
   * depends on it.
   */
  private isAsking = false;
  /** Of what was sent last, some may have arrived all the same. */
  private hasFailed = false;

  readonly userAccess = ['WRITE_REMOTE', 'WRITE_LOCAL'] as const;
  readonly mapPreferences = this.userService.userPreferences;
  /**
   * This field initializer runs while Angular creates the service, which gives `FencePositions`
   * the injection context that it needs.
   */
  readonly positions = new FencePositions();
  readonly allDropOffIds = computed(() => this.cache.dropOff.entities().map(({ id }) => id));
  /**
   * The base class builds computed values on this field before it is assigned. That works because
   * they read it only when evaluated, so it must not be read in the base constructor. With no
   * collar selected `every` yields true, which is why `isEditorShown` also tests the number of
   * collars.
   */
  readonly canSendCommands = computed(() =>
    this.builder.selectedRecords().every(({ role }) => isAtLeastDeviceManager(role)),
  );
  readonly sentCommands = computed(() => [...this.releases(), ...this.dispatch.created()]);
  readonly alreadySentIds = computed(() =>
    this.builder
      .commands()
      .filter((command) => this.dispatch.isSent(command))
      .map(({ idDevice }) => idDevice),
  );

  constructor() {
    super();
    closeThrough(this.dialogRef, () => this.onClose());
    // Passed as a function, so that the edits are judged when the application is about to end and
    // not when the dialog opens.
    askBeforeEnding('A command has not been sent completely, and would be lost.', () => this.hasUnsentEdits());
  }

  /**
   * Matches part of an id or, ignoring case, part of a name: "12" finds collars 12 and 112, and
   * also one named "Herd 12". A blank text returns nothing, because every id would contain it.
   */
  filterCollars(text: string): number[] {
    const wanted = text.trim().toLowerCase();
    if (!wanted) return [];
    return this.cache.collar
      .entities()
      .filter(({ id, name }) => String(id).includes(wanted) || name?.toLowerCase().includes(wanted))
      .map(({ id }) => id);
  }

  /**
   * Ids in the text come first, and a suggestion counts only if there are none. With collars 12
   * and 15 known, "12, 15;99" adds 12 and 15 and drops 99. "bella" holds no id, so it adds the
   * highlighted suggestion or else the first match, and never more than one. The result is false
   * when nothing was added, which tells the caller to keep the text.
   */
  addByText(text: string, highlightedId?: number): boolean {
    const isCollar = (id: number | undefined) => id !== undefined && id > 0 && this.cache.collar.byId().has(id);
    const named = text
      .split(/[,;\s]+/)
      .map((token) => parseInt(token, 10))
      .filter(isCollar);
    // A missing highlight becomes 0, which `isCollar` rejects, so the first match of the filter
    // moves up into its place.
    const suggested = [highlightedId ?? 0, ...this.filterCollars(text)].filter(isCollar).slice(0, 1);
    const ids = named.length > 0 ? named : suggested;
    this.addCollars(ids);
    return ids.length > 0;
  }

  /** The commands are fixed here: what the confirmation shows is what leaves, whatever changes beneath it. */
  onSendRemoteCommand(): void {
    if (this.isAsking || !this.isSendEnabled()) return;
    const commands = this.builder.generateCommand();
    const unsent = commands.filter((command) => !this.dispatch.isSent(command));
    // Nothing is left to confirm when each command went out in earlier attempts, so the dialog
    // goes straight to its sent state.
    if (unsent.length === 0) return this.showAsSent(commands[commands.length - 1]);
    this.ask(
      this.dialogService.openWiderTall(RemoteCommandConfirmationDialogComponent, {
        data: this.confirmationData(unsent),
        // Sends the very array that was filtered above. Generating the commands again here could
        // send something that the confirmation did not show.
        save: () => this.send(unsent),
      }),
    );
  }

  onSubmitFireDropOff(): void {
    if (this.isAsking || !this.dropOffs.isDropOffEnabled()) return;
    const commands = this.dropOffs.generateDropOffCommand();
    // The desktop's login is the shell's, and leaves the user name empty.
    const email = this.loggedInUser.username() || (this.userService.email() ?? '');
    // One collar can have several releases, so its id is listed once: commands for 7, 7 and 9 give
    // the ids 7 and 9.
    this.ask(
      this.dialogService.openWide(DropoffConfirmationDialogComponent, {
        data: { commands, selectedDeviceIds: [...new Set(commands.map(({ idDevice }) => idDevice))], email },
        // Created releases are recorded before they are taken out of the editor, so they belong to
        // the result even if no other command is ever sent.
        afterConfirm: (created) => {
          this.releases.update((releases) => [...releases, ...created]);
          this.dropOffs.removeFired(created);
        },
      }),
    );
  }

  onAddShare(id: number): void {
    this.dialogService.open(CreateShareDialogComponent, {
      data: { id, ...shareRights },
      afterConfirm: ({ share }) => this.shareService.add('collar', id, share),
    });
  }

  onEditShare({ idDevice, email, oldRole }: CollarShare): void {
    this.dialogService.open(CreateShareDialogComponent, {
      data: { id: idDevice, ...shareRights, existingShare: { email, role: oldRole } },
      // Only the role is taken from the answer. The email stays that of the edited share, since it
      // tells the service which share to update.
      afterConfirm: ({ share }) => this.shareService.update('collar', idDevice, { email, role: share.role }),
    });
  }

  onDeleteShare({ idDevice, email }: CollarShare): void {
    this.dialogService.open(ConfirmDeletionDialogComponent, {
      data: { ids: [0], type: 'permission' },
      afterConfirm: () => this.shareService.delete('collar', idDevice, { email }),
    });
  }

  onResized(isFullScreen: boolean): void {
    resizeDialog(this.element, isFullScreen ? fullScreenDialogConfig : { ...widerDialogConfig, maxHeight: '98dvh' });
  }

  /**
   * Closes at once if nothing would be lost, and asks otherwise. While another question is open it
   * does nothing, so the dialog cannot vanish beneath a confirmation that is still sending.
   */
  onClose(): void {
    if (this.isAsking) return;
    if (!this.hasUnsentEdits()) return this.close();
    this.ask(
      this.dialogService.open(ConfirmationDialogComponent, {
        data: {
          title: 'Unsent Command',
          message: `${
            this.hasFailed
              ? 'This command was not sent completely, and a part of it may take effect.'
              : 'This command has not been sent.'
          } If you close it, your changes will be lost. Do you want to continue?`,
        },
        afterConfirm: () => this.close(),
      }),
    );
  }

  private close(): void {
    this.fence.resetPolygonHandlers();
    // The result is undefined, not an empty list, when nothing was created. Commands created
    // before a later failure are still handed over.
    this.dialogRef.close(this.sentCommands().length > 0 ? this.sentCommands() : undefined);
  }

  /** One question at a time: a second press of the button must not lead to a second send. */
  private ask<Content>(question: DialogHandle<Content>): void {
    this.isAsking = true;
    // The flag falls when the question closes, not when it is confirmed, so Cancel also frees the
    // buttons.
    question.afterClosed().subscribe(() => (this.isAsking = false));
  }

  /**
   * Describes the commands through the first of them. It is cloned, because the confirmation loads
   * these objects into its own stores while the originals wait to be sent. The clone's schedules
   * then get one common permanent end, chosen by `isGsmSelected`, in place of the end of that one
   * collar.
   */
  private confirmationData(commands: CustomerNewRemoteCommandDto[]): RemoteCommandConfirmationData {
    // The commands differ only in their permanent end dates.
    const { schedules, parameterDataList, virtualFenceConstructionRules } = structuredClone(commands[0]);
    const selectedCollarIds = commands.map(({ idDevice }) => idDevice);
    const collars = this.builder.selectedRecords().map(({ id, comType, dataPlan }) => ({ id, comType, dataPlan }));
    const isGsmSelected = this.builder.isGsmSelected();
    return {
      selectedCollarIds,
      collars,
      isGsmSelected,
      isRemote: !this.isTerminal,
      schedules: schedules?.map((schedule) => withPermanentEnd(schedule, permanentEndDate(isGsmSelected))),
      parameterDataList,
      virtualFenceConstructionRules,
      parameters: this.builder.parameters(),
      categories: this.categories(),
      subsystems: this.subsystems(),
      videoFormatsOptions: this.videoFormatsOptions(),
      photoFormatsOptions: this.photoFormatsOptions(),
    };
  }

  /** Succeeds after a failure too: the confirmation closes, and what it was about is still in the editor. */
  private send(commands: CustomerNewRemoteCommandDto[]): Observable<boolean> {
    // Drops the baseline of the opened content. Otherwise a command sent exactly as it was opened,
    // and failed, would not count as unsent, and closing would lose it without a question.
    this.loadedContent.set('');
    const write = this.data.onWriteTerminalCommand;
    // A terminal gets all commands in a single write, and the cloud gets them through `dispatch`.
    // `defer` turns an exception thrown by the callback into a failed stream, and `first` ends the
    // stream after one answer.
    const isDone = write ? allSettled([defer(() => write(commands)).pipe(first())]) : this.dispatch.send(commands);
    return from(isDone).pipe(
      tap((isDone) => {
        this.hasFailed = !isDone;
        // Any one command can refill the editor, as they differ only in their permanent end dates.
        if (isDone) this.showAsSent(commands[commands.length - 1]);
      }),
    );
  }
}
