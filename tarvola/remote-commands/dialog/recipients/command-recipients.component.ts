/*
 * Turns typed, pasted or picked text into selected collars. The typed text drives the suggestions,
 * and the view-model decides which collars a text means and holds the selection. The field is
 * emptied only after collars were taken from it.
 */
import { COMMA, ENTER, SEMICOLON, SPACE } from '@angular/cdk/keycodes';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  type ElementRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { MatAutocompleteModule, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatBadgeModule } from '@angular/material/badge';
import { MatChipsModule } from '@angular/material/chips';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { REMOTE_COMMAND_MODAL_SERVICE } from '../remote-command-modal-view-model';

/** The collars that a command goes to, as chips. Those of a terminal command are fixed. */
@Component({
  selector: 'rc-command-recipients',
  imports: [MatAutocompleteModule, MatBadgeModule, MatChipsModule, MatFormFieldModule, MatIconModule, MatTooltipModule],
  templateUrl: './command-recipients.component.html',
  styleUrl: './command-recipients.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CommandRecipientsComponent {
  protected readonly viewModel = inject(REMOTE_COMMAND_MODAL_SERVICE);
  /**
   * These keys finish a chip. Their characters match the separators at which `addByText` splits a
   * text.
   */
  protected readonly separatorKeysCodes = [ENTER, COMMA, SPACE, SEMICOLON];
  protected readonly text = signal('');
  protected readonly suggestions = computed(() => this.viewModel.filterCollars(this.text()));

  /**
   * Required queries throw when read before the view exists, so both are read in event handlers
   * only.
   */
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly trigger = viewChild.required(MatAutocompleteTrigger);

  /** A text that names no collar stays in the field. */
  protected add(text: string): void {
    // This yields false with the panel closed and undefined with no active option. The type test
    // below lets only a real id through.
    const highlighted: unknown = this.trigger().panelOpen && this.trigger().activeOption?.value;
    if (!text.trim()) return;
    if (this.viewModel.addByText(text, typeof highlighted === 'number' ? highlighted : undefined)) this.clear();
  }

  protected onPaste(event: ClipboardEvent): void {
    // Keeps the browser from also inserting the text that is turned into chips here.
    event.preventDefault();
    this.add(event.clipboardData?.getData('text/plain') ?? '');
  }

  protected onCollarSelected(collarId: number): void {
    this.viewModel.addCollars([collarId]);
    this.clear();
  }

  /**
   * Setting the element's value fires no input event, so the signal is reset separately. Otherwise
   * the suggestions would still follow the old text.
   */
  private clear(): void {
    this.field().nativeElement.value = '';
    this.text.set('');
    this.trigger().closePanel();
  }
}
