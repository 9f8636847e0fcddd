/*
 * Reads and writes deployments over one of two roads, the bridge of a local shell or the HTTP API,
 * and gives callers the same Observables either way. Reads and `add` go straight through. `update`
 * and `delete` share a step that watches for the refusal asking to confirm an animal's deletion,
 * finds that animal in the cache, asks the user, and repeats the write as confirmed. The refused
 * call still fails for its caller; the repeat runs on its own and then reports the animal as
 * deleted.
 */
import { inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import type { Edit } from '#common/records/edits';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { RoadService } from '#web/core/bridge/road.service';
import { failureMessage, isBadRequest } from '#web/core/requests/failure-message';
import { runNow } from '#web/core/requests/run-now';
import * as userApi from '#web/rest/user/user-api';
import { DataChangesService } from '../cache/data-changes.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { ProceedService } from '../confirmations/proceed.service';
import { WholeRecordEdits } from '../item/whole-record-edits';

/**
 * The name is an optional group: "please confirm the deletion of animal Bella." captures "Bella",
 * while the bare sentence still matches and captures nothing. The capture ends at the first full
 * stop, question mark, exclamation mark or line break.
 */
const deletionQuestion = /please confirm the deletion of animal(?:[^\S\n]+([^.?!\n]+))?/;

@Injectable({ providedIn: 'root' })
export class DeploymentRestService {
  private readonly road = inject(RoadService);
  private readonly deployments = inject(userApi.Deployments);
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly changes = inject(DataChangesService);
  private readonly proceed = inject(ProceedService);
  private readonly edits = new WholeRecordEdits();

  getAll(): Observable<DeploymentDto[]> {
    return this.road.call(
      (bridge) => bridge.deployment.getAll(),
      () => this.deployments.getAllDeployments(),
    );
  }

  get(id: number): Observable<DeploymentDto> {
    return this.road.call(
      (bridge) => bridge.deployment.get(id),
      () => this.deployments.getDeploymentById(id),
    );
  }

  getByAnimal(animalId: number): Observable<DeploymentDto[]> {
    return this.road.call(
      (bridge) => bridge.deployment.getByAnimal(animalId),
      () => this.deployments.getDeploymentsByAnimalId(animalId),
    );
  }

  getByCollar(collarId: number): Observable<DeploymentDto[]> {
    return this.road.call(
      (bridge) => bridge.deployment.getByCollar(collarId),
      () => this.deployments.getDeploymentsByCollarId(collarId),
    );
  }

  add(deployment: NewDeploymentDto & { animalId: number }): Observable<DeploymentDto> {
    // The bridge finds the animal's id inside the record, whereas the HTTP call needs it as an
    // argument of its own as well.
    return this.road.call(
      (bridge) => bridge.deployment.add(deployment),
      () => this.deployments.addDeploymentToAnimal(deployment.animalId, deployment),
    );
  }

  /** Fails when the change would delete an animal, also if the user then agrees and the change is repeated. */
  update(deployment: DeploymentDto, edit: Edit, confirm = false): Observable<DeploymentDto> {
    const { id } = deployment;
    return this.change(id, confirm, (confirmed) =>
      this.road.call(
        (bridge) => bridge.deployment.update(deployment, confirmed, edit),
        () =>
          this.edits.send(id, deployment, edit, {
            read: () => this.get(id),
            write: (whole, ...options) => this.deployments.updateDeployment(id, whole, confirmed, ...options),
          }),
      ),
    );
  }

  /** Fails like `update` for an animal's last deployment. */
  delete(id: number, confirm = false): Observable<unknown> {
    return this.change(id, confirm, (confirmed) =>
      this.road.call(
        (bridge) => bridge.deployment.delete(id, confirmed),
        () => this.deployments.deleteDeployment(id, confirmed),
      ),
    );
  }

  private change<Answer>(id: number, confirm: boolean, send: (confirmed: boolean) => Observable<Answer>) {
    // The repeat calls `send` directly and not `change`, so a second refusal cannot open a second
    // question.
    const error = (failure: unknown) => this.handleAnimalDeletionError(failure, id, () => send(true));
    // `tap` only watches the error and lets it through, which is why the caller sees the failure
    // even while the question is open.
    return send(confirm).pipe(tap({ error }));
  }

  private handleAnimalDeletionError(failure: unknown, deploymentId: number, repeat: () => Observable<unknown>): void {
    const question = deletionQuestion.exec(failureMessage(failure));
    // On the local road the message alone decides. Over HTTP the status must be a bad request too,
    // so a 500 with the same text asks nothing.
    if (!question || !(this.road.isLocal || isBadRequest(failure))) return;

    // The offline shell names no animal, and a name need not be unique, so the deployment's holder comes first.
    const { animal } = this.itemEntityServices;
    const holder = animal.entities().find(({ deployments }) => deployments?.some(({ id }) => id === deploymentId));
    // With `||` an empty name counts as none and falls through to the name in the message, then to
    // the general words.
    const name = holder?.name || question[1]?.trim() || 'the animal';
    const animalId = holder?.id ?? animal.getIdByName(name);

    // An animal that cannot be identified still triggers the announcement, with an empty list of
    // ids.
    const refresh = () => this.changes.animalsDeleted(animalId === undefined ? [] : [animalId]);
    this.proceed.ask(
      'Confirm Animal Deletion',
      `This operation will result in deleting ${name}. Are you sure you want to proceed?`,
      () => runNow(repeat().pipe(tap(refresh))),
    );
  }
}
