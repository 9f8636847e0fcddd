/*
 * Asks whether the selected items should be deleted and closes with the user's choice about
 * removing access. The opener passes ids and a type, from which the question, the shown type and,
 * for animals, the names are worked out once as the dialog is created. Confirming closes the
 * dialog whatever the type is, and for animals it first starts the deletion and has the change
 * announced once that succeeds.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatIconModule } from '@angular/material/icon';
import { forkJoin, tap } from 'rxjs';
import { capitalizeFirstLetter } from '#common/text';
import { RoadService } from '#web/core/bridge/road.service';
import { runNow } from '#web/core/requests/run-now';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { listNames } from '#web/shared/kinds/compare-items';
import { DataChangesService } from '../../cache/data-changes.service';
import { ItemEntityServices } from '../../cache/item-entity-services';
import { ItemRestService } from '../../item/item-rest.service';

export interface DeletionData {
  ids: readonly number[];
  /** What is deleted: an item kind, a word such as "deployment", or "collar from group". */
  type: string;
  isOwner?: boolean;
  /** Follows the question. */
  consequence?: string;
}

/**
 * An owner's warning takes the place of the consequence, so the two are not shown together.
 * Nothing is put between the question mark and a consequence, which therefore has to bring its own
 * leading space, as lossForAll does.
 */
function question({ ids, type, isOwner, consequence = '' }: DeletionData): string {
  if (ids.length === 0) return 'Currently, there is nothing selected. To delete elements, please select them first.';
  const word = ids.length > 1 ? `${type}s` : type;
  const lossForAll = ` If there is no other owner, the ${word} and all deployments with this ${word} are removed for all users.`;
  return `Are you sure you want to delete the selected ${type}?${isOwner ? lossForAll : consequence}`;
}

/** Deletes animals itself; anything else is left to the opener. */
@Component({
  selector: 'quillmark-confirm-deletion',
  imports: [CardComponent, MatButtonModule, MatCheckboxModule, MatIconModule],
  templateUrl: './confirm-deletion-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmDeletionDialogComponent extends DialogContent<DeletionData, { removeAccess: boolean }> {
  private readonly road = inject(RoadService);
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly itemRestService = inject(ItemRestService);
  private readonly changes = inject(DataChangesService);

  protected readonly hasIds = this.data.ids.length > 0;
  protected readonly isMemberFromGroup = this.data.type.includes('from group');
  /**
   * For "collar from group" this is "collar".
   */
  protected readonly memberName = this.data.type.split(' ')[0];
  protected readonly displayType = this.isMemberFromGroup ? this.data.type : capitalizeFirstLetter(this.data.type);
  protected readonly question = question(this.data);
  protected readonly names =
    this.data.type === 'animal'
      ? listNames(this.itemEntityServices.animal.entities().filter(({ id }) => this.data.ids.includes(id)))
      : '';
  protected readonly removeAccess = signal(false);

  protected confirm(): void {
    if (this.data.type === 'animal') this.deleteAnimals([...this.data.ids]);
    // Does not wait for the deletion, which goes on after the dialog has closed.
    this.close({ removeAccess: this.removeAccess() });
  }

  private deleteAnimals(ids: number[]): void {
    const { animal } = this.itemEntityServices;
    // Two ways to the same end: one delete for each id, or a single request with all ids. forkJoin
    // emits once, after every delete has completed, and one failing delete fails the whole.
    const deletion = this.road.call(
      () => forkJoin(ids.map((id) => animal.delete(id))),
      () => this.itemRestService.deleteAnimals(ids),
    );
    runNow(deletion.pipe(tap(() => this.changes.animalsDeleted(ids))));
  }
}
