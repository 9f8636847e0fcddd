/*
 * Turns typed, pasted or suggested ids into staged chips and sends them to the terminal together.
 * Whatever the way in, `stage` lets through only eligible ids that are neither stored nor staged
 * yet. Chips leave the list when the terminal has taken them and stay after a failure, so that the
 * user can try again.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { MatAutocompleteModule, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatButtonModule } from '@angular/material/button';
import { MatChipsModule } from '@angular/material/chips';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { noop } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import { collarEntries, dropOffEntries } from '../terminal-entries';
import { TerminalService } from '../terminal.service';
import { TerminalCandidatesService } from './terminal-candidates.service';

/**
 * `operation` names the method of the terminal service that `add` calls. `as const` keeps it a
 * literal, so that the compiler can check the call.
 */
const variants = {
  collar: {
    fieldLabel: 'Add collars to terminal',
    placeholder: 'Select or enter Collar ID...',
    button: 'Add collar',
    tooltip: 'Add a collar to enable downloads and configuration with this terminal.',
    storedEntries: collarEntries,
    operation: 'addDevices',
  },
  dropOff: {
    fieldLabel: 'Add drop offs to terminal',
    placeholder: 'Select or enter Drop Off ID...',
    button: 'Add drop off',
    tooltip: 'Add a Drop Off to enable firing it with this terminal.',
    storedEntries: dropOffEntries,
    operation: 'addDropOffs',
  },
} as const;

/** By character, not by key code, so that they hold on every keyboard layout. */
const tokenEndKeys = ['Enter', ',', ' ', ';'];
const mostSuggestions = 50;

/** Collects ids as chips, and adds them to a terminal in one go. Its host gives each terminal one of its own. */
@Component({
  selector: 'desktop-terminal-add-bar',
  imports: [
    MatAutocompleteModule,
    MatButtonModule,
    MatChipsModule,
    MatFormFieldModule,
    MatIconModule,
    MatTooltipModule,
  ],
  templateUrl: './terminal-add-bar.component.html',
  host: { class: 'row' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TerminalAddBarComponent {
  readonly kind = input.required<keyof typeof variants>();
  readonly deviceConnection = input.required<DeviceConnection>();
  readonly isReleaseTransmitter = input(false);

  private readonly terminals = inject(TerminalService);
  private readonly allCandidates = inject(TerminalCandidatesService);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly suggestionPanel = viewChild.required(MatAutocompleteTrigger);

  /**
   * The kinds are also the names of the candidate signals, so a new variant needs a signal of the
   * same name.
   */
  private readonly candidates = computed(() => this.allCandidates[this.kind()]());
  protected readonly variant = computed(() => variants[this.kind()]);
  protected readonly text = signal('');
  /**
   * Holds no id twice, in the order of entry.
   */
  protected readonly stagedIds = signal<number[]>([]);

  private readonly storedIds = computed(() => {
    const entries = this.variant().storedEntries(this.deviceConnection(), this.isReleaseTransmitter());
    return new Set(entries.map(({ deviceId }) => deviceId));
  });

  protected readonly suggestions = computed(() => {
    // An empty field gives an empty filter, which every existing term contains. A candidate
    // without any term is never suggested.
    const filterText = this.text().trim().toLowerCase();
    return this.candidates()
      .suggestions.filter(({ id }) => this.isNew(id))
      .filter(({ terms }) => terms.some((term) => term?.toString().toLowerCase().includes(filterText)))
      .slice(0, mostSuggestions);
  });

  protected readonly canAdd = computed(
    () => this.stagedIds().length > 0 && !this.terminals.isTerminalBusy(this.deviceConnection().deviceId),
  );

  protected onKeydown(event: KeyboardEvent): void {
    // With a suggestion highlighted, Enter belongs to the autocomplete, and staging the half-typed
    // text as well would be wrong.
    const choosesSuggestion = event.key === 'Enter' && this.suggestionPanel().activeOption;
    if (!tokenEndKeys.includes(event.key) || choosesSuggestion) return;
    // Keeps the separator itself out of the emptied field.
    event.preventDefault();
    this.stage(this.text());
  }

  protected onPaste(event: ClipboardEvent): void {
    const pasted = event.clipboardData?.getData('text');
    if (!pasted) return;
    // The pasted text is staged directly instead of being inserted, and `stage` also empties what
    // was typed before.
    event.preventDefault();
    this.stage(pasted);
  }

  /** Stages the eligible ids in a text, and empties the field. */
  protected stage(text: string): void {
    // "12, 15;12 x" gives 12, 15, 12 and NaN. The second 12 fails because `isNew` already sees the
    // first one staged, and NaN is not among the eligible ids. Rejected pieces vanish without a
    // message.
    for (const id of text.split(/[,;\s]+/).map((piece) => parseInt(piece, 10))) {
      if (this.candidates().eligibleIds.has(id) && this.isNew(id)) this.stagedIds.update((ids) => [...ids, id]);
    }
    // Suggestions filter by the signal, not by the element, so both have to be emptied.
    this.field().nativeElement.value = '';
    this.text.set('');
  }

  protected unstage(...unstagedIds: number[]): void {
    this.stagedIds.update((ids) => ids.filter((id) => !unstagedIds.includes(id)));
  }

  protected add(): void {
    if (!this.canAdd()) return;
    // Taken before the call, so that ids staged while it runs are not removed with this batch.
    const stagedIds = this.stagedIds();
    // After a run that failed halfway, the first ones are on the terminal already.
    const ids = stagedIds.filter((id) => !this.storedIds().has(id));
    this.terminals[this.variant().operation](this.deviceConnection(), ids).subscribe({
      // Removes the whole batch, including ids that were left out of the call because the terminal
      // already had them.
      next: () => this.unstage(...stagedIds),
      error: noop,
    });
  }

  /**
   * Reads both signals, so a suggestion disappears once its id is staged and returns when the chip
   * is removed.
   */
  private isNew(id: number): boolean {
    return !this.storedIds().has(id) && !this.stagedIds().includes(id);
  }
}
