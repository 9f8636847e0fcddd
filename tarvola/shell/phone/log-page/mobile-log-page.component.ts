/*
 * Shows the phone shell's log, copies it as plain text with one entry per line, and scrolls to the
 * end whenever the log changes.
 */
import { Clipboard } from '@angular/cdk/clipboard';
import { ChangeDetectionStrategy, Component, effect, type ElementRef, inject, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MobileLogService } from '../mobile-log.service';

const scrollDelayMilliseconds = 100;

@Component({
  selector: 'quillmark-mobile-log-page',
  imports: [MatButtonModule, MatIconModule],
  templateUrl: './mobile-log-page.component.html',
  styleUrl: './mobile-log-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MobileLogPageComponent {
  private readonly clipboard = inject(Clipboard);
  private readonly console = viewChild<ElementRef<HTMLElement>>('console');
  protected readonly logs = inject(MobileLogService).logs;

  constructor() {
    effect(() => {
      // Read only so that the effect depends on the signal; without it the effect would run once
      // and not follow new lines.
      this.logs();
      // The wait gives Angular time to render the new lines, which `scrollHeight` would otherwise
      // miss.
      setTimeout(() => this.scrollToEnd(), scrollDelayMilliseconds);
    });
  }

  protected copy(): void {
    this.clipboard.copy(this.logs().join('\n'));
  }

  private scrollToEnd(): void {
    const area = this.console()?.nativeElement;
    if (area) area.scrollTop = area.scrollHeight;
  }
}
