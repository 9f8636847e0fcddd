import { ChangeDetectionStrategy, Component, input, output, viewChild } from '@angular/core';
import { MatSelect, MatSelectModule } from '@angular/material/select';
import type { ShareRole } from '#common/records/enumerations/item';
import { type RoleEntry, roleLabels, type ShownRole } from '../role-entries';

/** The drop-down of both role selectors. A choice shows only once the host passes it back in as `value`. */
@Component({
  selector: 'table-role-list',
  imports: [MatSelectModule],
  templateUrl: './role-list.component.html',
  styleUrl: './role-list.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoleListComponent {
  readonly value = input<ShownRole>();
  readonly entries = input.required<readonly RoleEntry[]>();
  readonly showMulti = input(false);
  readonly disabled = input(false);

  readonly chosen = output<ShareRole>();
  readonly requested = output<ShareRole>();
  readonly withdrawn = output<ShareRole>();

  protected readonly labels = roleLabels;
  private readonly select = viewChild.required(MatSelect);

  /** The arrow keys also pass through a closed list, where nobody chooses. */
  protected choose(role: ShareRole): void {
    if (this.select().panelOpen) this.chosen.emit(role);
    this.select().value = this.value();
  }

  protected followLink({ role, upgrade }: RoleEntry): void {
    this.select().close();
    (upgrade?.isRequested ? this.withdrawn : this.requested).emit(role);
  }

  /** The focus never enters the list, so Enter on an upgrade entry stands for its link. */
  protected followActiveLink(): void {
    const activeRole: unknown = this.select().options.find((option) => option.active)?.value;
    const entry = this.entries().find(({ role }) => role === activeRole);
    if (this.select().panelOpen && entry?.upgrade) this.followLink(entry);
  }
}
