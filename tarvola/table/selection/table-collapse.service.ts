/*
 * Remembers for several nested tables which row is open, as one id signal per kind, so opening a
 * row in one kind leaves the others alone. Every signal comes with a test function and a setter
 * built by the two private helpers. The setters also report to one common subject.
 */
import { Injectable, signal, type WritableSignal } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

type Id = number | null | undefined;

/** The opened row of each kind of nested table. */
@Injectable({ providedIn: 'root' })
export class TableCollapseService {
  /**
   * Carries the bare id without saying which kind changed. A new subscriber immediately gets the
   * latest value, undefined at first.
   */
  readonly onSelectionChanged$ = new BehaviorSubject<Id>(undefined);

  readonly groupSelectedMemberId = signal<Id>(undefined);
  readonly isGroupSelectedMemberId = this.test(this.groupSelectedMemberId);
  readonly setGroupSelectedMemberId = this.setter(this.groupSelectedMemberId);

  readonly notificationSelectedCollarId = signal<Id>(undefined);
  readonly isNotificationSelectedCollarId = this.test(this.notificationSelectedCollarId);
  readonly setNotificationSelectedCollarId = this.setter(this.notificationSelectedCollarId);

  readonly movebankForwarderSelectedCollarId = signal<Id>(undefined);
  readonly isMovebankForwarderSelectedCollarId = this.test(this.movebankForwarderSelectedCollarId);
  readonly setMovebankForwarerSelectedCollarId = this.setter(this.movebankForwarderSelectedCollarId);

  readonly dataForwarderSelectedCollarId = signal<Id>(undefined);
  readonly isDataForwarderSelectedCollarId = this.test(this.dataForwarderSelectedCollarId);
  readonly setDataForwarerSelectedCollarId = this.setter(this.dataForwarderSelectedCollarId);

  readonly memberSelectedGroupId = signal<Id>(undefined);
  readonly isMemberSelectedGroupId = this.test(this.memberSelectedGroupId);
  readonly setMemberSelectedGroupId = this.setter(this.memberSelectedGroupId);

  readonly commandContentId = signal<Id>(undefined);
  readonly isCommandContentIdSelected = this.test(this.commandContentId);
  readonly setCommandContentIdSelected = this.setter(this.commandContentId);

  private test(selected: WritableSignal<Id>) {
    // The signal is read at call time, so a template or computed that calls this follows later
    // changes. While nothing is open, undefined matches but null does not.
    return (id: Id): boolean => selected() === id;
  }

  private setter(selected: WritableSignal<Id>) {
    return (id: Id): void => {
      // The signal is set first, so subscribers that read it find the new id. The subject emits
      // even when the id is unchanged, and setting the signal directly bypasses it.
      selected.set(id);
      this.onSelectionChanged$.next(id);
    };
  }
}
