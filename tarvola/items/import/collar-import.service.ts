/*
 * Sends an add request for each supplied device side by side and publishes the refusals it can
 * classify once the whole batch has ended. Within a batch, a success yields nothing, and a failure
 * yields either one outcome or nothing. The service follows one batch at a time, so starting
 * another or clearing the list ends the subscription to the one before.
 */
import { inject, Injectable, signal } from '@angular/core';
import {
  catchError,
  EMPTY,
  finalize,
  ignoreElements,
  merge,
  type Observable,
  of,
  type Subscription,
  toArray,
} from 'rxjs';
import type { AirtimeDto } from '#common/records/items/device';
import { failureMessage, isBadRequest } from '#web/core/requests/failure-message';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { DataChangesService } from '../cache/data-changes.service';
import { ItemEntityServices } from '../cache/item-entity-services';

export interface SuppliedDevice extends Pick<AirtimeDto, 'comId' | 'comType'> {
  id: number;
}

/**
 * Matched as parts of the failure message, from top to bottom, so the wording has to agree with
 * what the server sends. Two texts lead to the same status.
 */
const statusesByText = [
  ['You may request permission from', 'REQUEST_PERMISSION'],
  ['is not yet registered by any user', 'REQUEST_PERMISSION'],
  ['You already registered this', 'ALREADY_ADDED'],
  ['This is not a collar', 'NOT_A_COLLAR'],
  ['This is not a trap transmitter', 'NOT_A_TRAP'],
] as const;

/**
 * Derived from the table above, so a new status there widens this type and everything keyed by it.
 */
export type DeviceImportStatus = (typeof statusesByText)[number][1];

export interface DeviceImportOutcome {
  status: DeviceImportStatus;
  device: SuppliedDevice;
  sourceName: string;
}

/** Adds devices to the user's account and sorts the refusals; a device that was added needs no line. */
@Injectable({ providedIn: 'root' })
export class CollarImportService {
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly changes = inject(DataChangesService);
  private batch?: Subscription;

  /** Of the last finished batch, in the order of the answers. */
  readonly outcomes = signal<DeviceImportOutcome[]>([]);
  readonly isAdding = signal(false);

  addDevices(kind: 'collar' | 'trap', devices: readonly SuppliedDevice[]): void {
    // This has to come before the flag is set: unsubscribing from a running batch runs its
    // finalize step, which would turn isAdding off again.
    this.batch?.unsubscribe();
    this.isAdding.set(true);
    // With no devices, merge completes at once and toArray still emits an empty list, which clears
    // the former outcomes.
    this.batch = merge(...devices.map((device) => this.add(kind, device)))
      .pipe(
        toArray(),
        finalize(() => {
          // Runs on completion as well as on unsubscribing. On completion the outcomes have been
          // set before this point, so whoever sees the flag drop can read them.
          this.isAdding.set(false);
          this.changes.accessChanged(kind);
        }),
      )
      .subscribe(this.outcomes.set);
  }

  /** Adds that are under way still reach the cache, but no longer this list. */
  clear(): void {
    this.batch?.unsubscribe();
    this.outcomes.set([]);
  }

  private add(kind: 'collar' | 'trap', device: SuppliedDevice): Observable<DeviceImportOutcome> {
    const name = `${ItemTypeHelper.toDeviceString(kind)} ${device.id}`;
    // A bad request or an unknown message ends silently. Either way the failure is replaced by a
    // normal completion, so one refused device does not end the merged batch for the others.
    const outcomeOf = (failure: unknown) => {
      const status = statusesByText.find(([text]) => failureMessage(failure).includes(text))?.[1];
      return status && !isBadRequest(failure) ? of({ status, device, sourceName: name }) : EMPTY;
    };
    return this.itemEntityServices
      .of(kind)
      .add({ ...device, name, label: '' })
      .pipe(ignoreElements(), catchError(outcomeOf));
  }
}
