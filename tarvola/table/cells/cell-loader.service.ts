import { inject, Injectable, PendingTasks, type Signal, signal, type Type, untracked } from '@angular/core';
import type { CellEntry } from './cell-registry';

/** Loads each cell component once, so that rows which scroll into view later are drawn without a wait. */
@Injectable({ providedIn: 'root' })
export class CellLoaderService {
  private readonly pendingTasks = inject(PendingTasks);
  private readonly types = new Map<CellEntry, Signal<Type<unknown> | undefined>>();

  /** Nothing until the component is there; a reactive caller runs again then. */
  typeOf(entry: CellEntry): Type<unknown> | undefined {
    const type = this.types.get(entry) ?? untracked(() => this.load(entry));
    return type();
  }

  private load(entry: CellEntry): Signal<Type<unknown> | undefined> {
    const type = signal<Type<unknown> | undefined>(undefined);
    this.types.set(entry, type);
    this.pendingTasks.run(async () => {
      try {
        type.set(await entry.load());
      } catch (failure) {
        // The next cell tries again.
        this.types.delete(entry);
        throw failure;
      }
    });
    return type;
  }
}
