/*
 * Shows one explanation at a time, picked from the shared texts by the ids that a parent passes
 * in. The open tab is derived from session storage but stays writable, so a click overrides it
 * until the keys or the storage key change. Each click stores its outcome under the key that the
 * derivation reads.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { type InfoId, infoItems } from './info-items';

/**
 * Stored in place of an id, so that a folded box differs from one with nothing stored, which opens
 * its first tab.
 */
const folded = 'none';

/** Explanations as small tabs. A click on the open one folds the box; the choice lasts for the browser session. */
@Component({
  selector: 'desktop-dead-reckoning-info-box',
  imports: [MatIconModule],
  templateUrl: './dead-reckoning-info-box.component.html',
  styleUrl: './dead-reckoning-info-box.component.scss',
  host: { '[class.folded]': '!activeTabId()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeadReckoningInfoBoxComponent {
  readonly keys = input.required<readonly InfoId[]>();
  readonly storageKey = input('dr_info');

  private readonly storage = inject(SessionStorageService);
  private readonly tabKey = computed(() => `${this.storageKey()}_tab`);

  protected readonly items = infoItems;
  protected readonly activeTabId = linkedSignal(() => {
    const stored = this.storage.get(this.tabKey());
    // A stored id that is not among the keys falls back to the first key; with no keys at all the
    // box is folded.
    return stored === folded ? undefined : (this.keys().find((id) => id === stored) ?? this.keys().at(0));
  });

  protected onTabClick(id: InfoId): void {
    this.activeTabId.update((open) => (open === id ? undefined : id));
    // Read after the update, so the new state is stored: a click on the open 'general' stores
    // 'none'.
    this.storage.set(this.tabKey(), this.activeTabId() ?? folded, false);
  }
}
