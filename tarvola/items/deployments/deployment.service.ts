import { inject, Injectable, signal } from '@angular/core';
import { lastValueFrom, type Observable, of, switchMap, tap, throwError } from 'rxjs';
import { type Edit, editOf, isUnchanged, withEdit } from '#common/records/edits';
import type { AnimalDto } from '#common/records/items/animal';
import type { NewItemDto } from '#common/records/items/any-item';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { allSettled } from '#web/core/requests/all-settled';
import { runNow } from '#web/core/requests/run-now';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { DataChangesService } from '../cache/data-changes.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { ConfirmDeletionDialogComponent } from '../confirmations/confirm-deletion-dialog/confirm-deletion-dialog.component';
import { AnimalSpeciesService } from '../item/animal-species.service';
import type { AnimalDeploymentData, AnimalDeploymentOptions, AnimalDeploymentResult } from './animal-deployment';
import { currentDeployment, recentDeployment } from './deployment-dates';
import { DeploymentRestService } from './deployment-rest.service';

type Partners = Pick<DeploymentDto, 'animalId' | 'collarId'>;

/** A record as the form has shown it, and what the user has changed there. */
interface Change<Dto> {
  record: Dto;
  edit: Edit;
}

/** Turns what the user entered about an animal and its collar into the right sequence of writes. */
@Injectable({ providedIn: 'root' })
export class DeploymentService {
  private readonly transport = inject(DeploymentRestService);
  private readonly animalCache = inject(ItemEntityServices).animal;
  private readonly collarCache = inject(ItemEntityServices).collar;
  private readonly changes = inject(DataChangesService);
  private readonly dialogService = inject(DialogService);
  private isOpening = false;

  readonly animalSpecies = inject(AnimalSpeciesService).animalSpecies;
  readonly animals = this.animalCache.entities;
  readonly collars = this.collarCache.entities;
  /** Flips whenever an animal or a deployment has been added or edited. */
  readonly assignAnimalSignal = signal(false);

  readonly recentDeployment = recentDeployment;
  readonly currentDeployment = currentDeployment;

  /** One form at a time: a double click asks twice before the first one is there. */
  animalDeploymentModal(options: AnimalDeploymentOptions): void {
    if (this.isOpening) return;
    this.isOpening = true;
    void this.openForm(options).finally(() => (this.isOpening = false));
  }

  /**
   * Completes what a page knows into the data of the animal-deployment form. The animals are the form's own copies,
   * which follow what it stores.
   */
  animalDeploymentData({ type, ...given }: AnimalDeploymentOptions): AnimalDeploymentData {
    const animalId = given.animal?.id ?? given.animalId ?? given.deployment?.animalId;
    const animal = this.animals().find(({ id }) => id === animalId) ?? given.animal;
    const deployment = given.deployment ?? (type === 'edit' ? recentDeployment(animal?.deployments) : undefined);
    const collarId = given.collarId ?? deployment?.collarId;
    const unseenCollar = type === 'edit' && collarId !== undefined ? { id: collarId } : undefined;
    return {
      type,
      animal: animal && { ...animal },
      deployment,
      collar: given.collar ?? this.collars().find(({ id }) => id === collarId) ?? unseenCollar,
      collars: this.collars().filter(({ role }) => role !== 'READER'),
      animals: this.animals()
        .filter(({ role }) => role !== 'READER')
        .map((one) => ({ ...one })),
      animalSpeciesOptions: this.animalSpecies(),
    };
  }

  /** Stores the result of the animal-deployment form, which has shown the given records. */
  saveAnimalDeployment(
    { type, animal, deployment, applyCollarRoles }: AnimalDeploymentResult,
    shown: Partial<Pick<AnimalDeploymentData, 'animal' | 'animals' | 'deployment'>> = {},
  ): Observable<unknown> {
    if (type === 'add' || (type === 'assignAnimal' && !deployment.animalId)) {
      return this.addAnimalWithDeployment(animal, applyCollarRoles);
    }
    const id = animal.id ?? deployment.animalId;
    if (id === undefined) return throwError(() => new Error('The deployment names no animal.'));

    const shownAnimal = shown.animal ?? shown.animals?.find((one) => one.id === id) ?? { id };
    const { deployments, ...details } = animal;
    const animalChange = { record: shownAnimal, edit: editOf(shownAnimal, details) };
    return type === 'edit' && shown.deployment
      ? this.editAnimalEditDeployment(animalChange, {
          record: shown.deployment,
          edit: editOf(shown.deployment, deployment),
        })
      : this.editAnimalAddDeployment(animalChange, { ...deployment, animalId: deployment.animalId ?? id });
  }

  addAnimalWithDeployment(animal: NewItemDto, applyCollarRoles = false): Observable<unknown> {
    return this.finish(this.animalCache.add({ ...animal, applyCollarRoles }));
  }

  editAnimalAddDeployment(animal: Change<AnimalDto>, deployment: NewDeploymentDto & Partners): Observable<unknown> {
    return this.finish(this.storeAnimal(animal).pipe(switchMap(() => this.transport.add(deployment))));
  }

  editAnimalEditDeployment(animal: Change<AnimalDto>, deployment: Change<DeploymentDto>): Observable<unknown> {
    return this.finish(
      this.storeAnimal(animal).pipe(switchMap(() => this.transport.update(deployment.record, deployment.edit))),
    );
  }

  deleteModal({ id }: Pick<DeploymentDto, 'id'>): void {
    this.dialogService.open(ConfirmDeletionDialogComponent, {
      data: { ids: [id], type: 'deployment' },
      afterConfirm: () => runNow(this.transport.delete(id).pipe(tap(() => this.changes.deploymentsChanged()))),
    });
  }

  /** Fetched on first use, to keep the form and its calendars out of the start-up. */
  private async openForm(options: AnimalDeploymentOptions): Promise<void> {
    const isWhole = await lastValueFrom(allSettled([this.wholeAnimals(options)]));
    if (!isWhole) return;
    const { AnimalDeploymentDialogComponent } =
      await import('./animal-deployment-dialog/animal-deployment-dialog.component');
    const data = this.animalDeploymentData(options);
    this.dialogService.open(AnimalDeploymentDialogComponent, {
      data,
      config: { width: '70rem' },
      save: (result) => this.saveAnimalDeployment(result, data),
    });
  }

  /** The form must not start from the little that the dashboard knows of the animal. */
  private wholeAnimals({ type, animal, animalId, deployment }: AnimalDeploymentOptions): Observable<unknown> {
    const id = animal?.id ?? animalId ?? deployment?.animalId;
    if (id !== undefined) return this.animalCache.getWhole(id);
    return type === 'assignAnimal' ? this.animalCache.getAllWhole() : of(undefined);
  }

  /** If the deployment is then refused, the form stays open, and its next result is a change of what is stored by now. */
  private storeAnimal({ record, edit }: Change<AnimalDto>): Observable<AnimalDto> {
    // Its notice of success would come before the deployment's failure.
    if (isUnchanged(edit)) return of(record);
    return this.animalCache.update(record, edit).pipe(tap(() => Object.assign(record, withEdit(record, edit))));
  }

  private finish(writes: Observable<unknown>): Observable<unknown> {
    const follow = () => {
      this.changes.deploymentsChanged();
      this.assignAnimalSignal.update((flag) => !flag);
    };
    return runNow(writes.pipe(tap(follow)));
  }
}
