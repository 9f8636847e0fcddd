/*
 * Turns one user's row into a list of role entries, and a choice in that list into a share update,
 * a request for a higher role or a withdrawal. The entries and the check in choose() rest on the
 * same rules, disabled, isUpgrade() and isSelectable(), so what is offered and what is accepted
 * must change together. A chosen role is displayed at once but may be taken back in the
 * confirmation dialog.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  Output,
} from '@angular/core';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { AnswerOutput } from '#web/shared/dialog/answer-output';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmPermissionComponent } from '#web/shared/dialogs/confirm-permission/confirm-permission.component';
import { isHigherRole } from '#web/shared/roles/share-roles';
import {
  lowerRoleEntries,
  type PendingRequest,
  requestsFor,
  type RoleEntry,
  type RoleRules,
  type ShownRole,
} from '../role-entries';
import { RoleListComponent } from '../role-list/role-list.component';

/** What one user may do with the selected items. */
export interface PermissionRow {
  /**
   * Compared with the signed-in user's email and sent as the share's email, so it must hold an
   * address.
   */
  userName: string;
  /** The selected items that are shared with the user. */
  memberIds?: number[];
  collarRoles?: Readonly<Record<string, ShareRole | undefined>>;
  role?: ShownRole;
  isEnabled?: boolean;
  /** The signed-in user owns the selected items. */
  isOwner?: boolean;
}

interface RowChange<Row> {
  item: ItemTarget;
  ids: number[];
  row: Row;
}

export type SharesUpdate<Row = PermissionRow> = RowChange<Row> & { share: Required<ShareDto> };
export type HigherRoleRequest<Row = PermissionRow> = RowChange<Row> & { role: ShareRole };

/** One user's role over several items. */
@Component({
  selector: 'table-multi-role-selector',
  imports: [RoleListComponent],
  templateUrl: './multi-role-selector.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MultiRoleSelectorComponent<
  Row extends PermissionRow = PermissionRow,
  Request extends PendingRequest = PendingRequest,
> {
  readonly row = input.required<Row>();
  readonly item = input.required<ItemTarget>();
  readonly allowOwner = input<boolean>();
  readonly hideDeviceManager = input<boolean>();
  readonly currentUserEmail = input<string>();
  /**
   * The transform covers a parent that binds undefined; the initial value alone applies only while
   * nothing is bound.
   */
  readonly ownRole = input('READER', { transform: (role: ShareRole | undefined) => role ?? 'READER' });
  readonly canEditPermissions = input(true, { transform: (flag: boolean | undefined) => flag ?? true });
  readonly canEditAllRoles = input<boolean>();
  /** False when a change could leave one of the items without an owner. */
  readonly canModifyOwner = input(true, { transform: (flag: boolean | undefined) => flag ?? true });
  readonly pendingRequestedShares = input<readonly Request[]>();

  /**
   * AnswerOutput is a class of its own and not made by output(), so the decorator is what
   * registers it.
   */
  @Output() readonly updateShares = new AnswerOutput<SharesUpdate<Row>>();
  readonly requestHigherRole = output<HigherRoleRequest<Row>>();
  readonly withdrawRequestedShares = output<{ item: ItemTarget; requests: Request[] }>();

  private readonly dialogService = inject(DialogService);

  /**
   * Can be set ahead of the server's answer, and falls back to the row's role whenever a new row
   * arrives.
   */
  protected readonly shownRole = linkedSignal<ShownRole | undefined>(() => this.row().role);
  private readonly isOwnRow = computed(() => this.row().userName === this.currentUserEmail());
  private readonly itemRoles = computed(() => Object.values(this.row().collarRoles ?? {}));

  /**
   * A row whose role ranks above the user's own is out of reach, unless all roles may be edited.
   */
  private readonly isManageable = computed(
    () => this.canEditPermissions() && (this.canEditAllRoles() || !isHigherRole(this.row().role, this.ownRole())),
  );

  /** Requests for only some of the items, or for different roles, cannot be shown in one list. */
  private readonly isBlockedByRequests = computed(() => {
    // With 3 items, 2 requests block the list, as do 3 requests for differing roles; 3 for the
    // same role do not. No requests never block.
    const roles = (this.pendingRequestedShares() ?? []).map(({ requestedRole }) => requestedRole);
    return roles.length > 0 && (roles.length !== (this.row().memberIds?.length ?? 0) || new Set(roles).size > 1);
  });

  /**
   * Only an explicit false in isEnabled disables the row. The own row stays open without the right
   * to manage it, since a higher role can still be requested there.
   */
  protected readonly disabled = computed(
    () =>
      this.row().isEnabled === false ||
      this.isBlockedByRequests() ||
      !this.canModifyOwner() ||
      !(this.isOwnRow() || this.isManageable()),
  );

  protected readonly entries = computed((): RoleEntry[] => {
    const rules: RoleRules = {
      isUpgrade: (role) => this.isUpgrade(role),
      isSelectable: (role) => this.isSelectable(role),
      // True when some items are held with a higher role and others with a lower one, so the
      // request would move them in both directions.
      isMixedUpgrade: (role) => this.itemRoles().some((held) => isHigherRole(held, role)) && this.isAboveSomeItem(role),
    };
    const lower = lowerRoleEntries(rules, this.pendingRequestedShares(), this.hideDeviceManager());
    // An owner's row lists "Owner" even where it cannot be chosen, so that the current role has an
    // entry.
    const isEnabled = !!this.allowOwner() && !!(this.canEditAllRoles() || this.row().isOwner);
    return this.allowOwner() || this.shownRole() === 'OWNER' ? [{ role: 'OWNER', isEnabled }, ...lower] : lower;
  });

  protected choose(role: ShareRole): void {
    if (!this.isSelectable(role)) return;
    this.shownRole.set(role);
    // Built before the dialog opens, so that confirming sends exactly what was chosen, even if the
    // inputs change meanwhile.
    const update = { ...this.rowChange(), share: { email: this.row().userName, role } };
    // The lowest entry in the list needs no confirmation.
    if (role === 'READER') {
      this.updateShares.emit(update);
      return;
    }
    // Reads the row when it is called, so a role that arrived while the dialog was open is kept.
    const takeBack = () => this.shownRole.set(this.row().role);
    this.dialogService.openWide(ConfirmPermissionComponent, {
      data: { type: this.item(), multiple: true, role },
      // Answering no is treated like closing the dialog.
      afterConfirm: ({ confirm }) => (confirm ? this.updateShares.emit(update) : takeBack()),
      afterCancel: takeBack,
    });
  }

  /**
   * Leaves shownRole alone, because asking does not change the role held.
   */
  protected request(role: ShareRole): void {
    this.requestHigherRole.emit({ ...this.rowChange(), role });
  }

  protected withdraw(role: ShareRole): void {
    this.withdrawRequestedShares.emit({
      item: this.item(),
      requests: requestsFor(this.pendingRequestedShares(), role),
    });
  }

  /**
   * A row without shared items gives an empty id list.
   */
  private rowChange(): RowChange<Row> {
    return { item: this.item(), ids: this.row().memberIds ?? [], row: this.row() };
  }

  private isAboveSomeItem(role: ShareRole): boolean {
    return this.itemRoles().some((held) => isHigherRole(role, held));
  }

  /**
   * An upgrade exists only on the user's own row, for a role below "Owner". With mixed roles,
   * being above one of the items is enough.
   */
  private isUpgrade(role: ShareRole): boolean {
    const held = this.row().role;
    if (this.disabled() || this.canEditAllRoles() || role === 'OWNER' || !this.isOwnRow() || !held) return false;
    return held === 'MULTI' ? this.isAboveSomeItem(role) : isHigherRole(role, held);
  }

  /**
   * On the own row a higher role has to be requested instead of chosen; on other rows the user's
   * own role is the limit.
   */
  private isSelectable(role: ShareRole): boolean {
    if (this.disabled() || !this.canEditPermissions()) return false;
    if (this.canEditAllRoles()) return true;
    return this.isOwnRow() ? !this.isUpgrade(role) : !isHigherRole(role, this.ownRole());
  }
}
