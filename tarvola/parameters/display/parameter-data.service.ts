import { computed, Injectable, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import { identityOf } from './parameter-with-data';

type ParameterIds = Pick<ReadonlySet<string>, 'has'>;

/**
 * The parameter values on screen: the list as it was loaded, and the edits made since.
 * An edit of the user value that has no data is a factory reset.
 */
@Injectable({ providedIn: 'root' })
export class ParameterDataService {
  readonly parameterDataList = signal<ParameterDataEntry[]>([]);
  /** In the order in which the edits were made. */
  readonly changedParameterDataList = signal<ParameterDataEntry[]>([]);

  /** What several devices do not hold alike. The list has no data for it, and each edit of it is a change. */
  private readonly differing = signal<ParameterIds>(new Set());

  /** Counts up when the values give way to others. What is half-entered in their fields goes with them. */
  readonly loadCount = signal(0);

  private readonly baseByIdentity = computed(
    () => new Map(this.parameterDataList().map((entry) => [identityOf(entry), entry])),
  );

  /** The loaded values with the edits in their place, as copies. */
  readonly updatedParameterDataList = computed(() => {
    const changes = this.changedParameterDataList();
    const replaced = new Set(changes.map(identityOf));
    const kept = this.parameterDataList().filter((entry) => !replaced.has(identityOf(entry)));
    return [...kept, ...changes].map((entry) => ({ ...entry }));
  });

  readonly changedParameterDataListWithFactoryReset = computed(() =>
    this.withFactoryResets(this.changedParameterDataList()),
  );

  readonly isChanged = computed(() =>
    this.changedParameterDataList().some((change) => this.parameterDataList().length === 0 || this.differs(change)),
  );

  readonly parameterDataList$ = toObservable(this.parameterDataList);
  readonly updatedParameterDataList$ = toObservable(this.updatedParameterDataList);

  /** Without `asBase` the values count as edits, as those of a command that is opened again do. */
  init(entries: readonly ParameterDataEntry[], asBase = true): void {
    this.parameterDataList.set(asBase ? [...entries] : []);
    this.changedParameterDataList.set(asBase ? [] : [...entries]);
    this.differing.set(new Set());
    this.loadCount.update((count) => count + 1);
  }

  discardEdits(): void {
    this.init(this.parameterDataList());
  }

  reset(): void {
    this.init([]);
  }

  /** The edits, with each factory reset followed by the factory value that it restores. */
  withFactoryResets(changes: readonly ParameterDataEntry[]): ParameterDataEntry[] {
    return changes.flatMap((change) => {
      const isReset = change.isUserData && change.data == null;
      const factory = this.baseByIdentity().get(identityOf({ parameterId: change.parameterId }));
      return isReset && factory ? [change, factory] : [change];
    });
  }

  isParameterChanged(parameterId: string): boolean {
    return this.changedParameterDataList().some((change) => change.parameterId === parameterId && this.differs(change));
  }

  /**
   * Takes the place of an earlier edit of the same value. Going back to what was loaded leaves no edit at all, and without
   * a user value there is none to withdraw.
   */
  record(edit: ParameterDataEntry): void {
    const stored = this.baseByIdentity().get(identityOf(edit))?.data;
    const shown = stored || this.parameterDataList().find(({ parameterId }) => parameterId === edit.parameterId)?.data;
    const others = this.changedParameterDataList().filter((change) => identityOf(change) !== identityOf(edit));
    const isBack = edit.data == null ? !stored : edit.data === (shown ?? '');
    this.changedParameterDataList.set(isBack ? others : [...others, edit]);
  }

  /** Takes the values that the devices hold now. Edits stay where they differ from them. */
  follow(entries: readonly ParameterDataEntry[], differing: ParameterIds = new Set()): void {
    this.parameterDataList.set([...entries]);
    this.differing.set(differing);
    this.changedParameterDataList.update((edits) => edits.filter((edit) => this.differs(edit)));
  }

  /** The device holds these values now. What the fields show stays, as an edit where it differs. */
  markStored(written: readonly ParameterDataEntry[]): void {
    const identities = new Set(written.map(identityOf));
    const isOther = (entry: ParameterDataEntry) => !identities.has(identityOf(entry));
    const shown = new Map(this.updatedParameterDataList().map((entry) => [identityOf(entry), entry]));
    const changed = new Set(this.changedParameterDataList().map(identityOf));
    const edits = written.flatMap((entry) => {
      const data = shown.get(identityOf(entry))?.data;
      // Whoever has taken back the edit of a differing value has no other value in mind.
      const hasNone = this.differing().has(entry.parameterId) && !changed.has(identityOf(entry));
      return hasNone || (data || undefined) === (entry.data || undefined) ? [] : [{ ...entry, data }];
    });
    this.parameterDataList.update((loaded) => [...loaded.filter(isOther), ...written]);
    this.changedParameterDataList.update((changes) => [...changes.filter(isOther), ...edits]);
  }

  undo(parameterId: string): void {
    this.changedParameterDataList.update((changes) => changes.filter((change) => change.parameterId !== parameterId));
  }

  private differs(change: ParameterDataEntry): boolean {
    if (this.differing().has(change.parameterId)) return true;
    return (change.data || null) !== (this.baseByIdentity().get(identityOf(change))?.data || null);
  }
}
