/*
 * Turns the downloads into rows for a menu and opens that menu when the list grows beyond its
 * longest length so far. An effect after rendering watches the length, and a timer closes the menu
 * again. The timer is cleared with the component, so it cannot reach for a trigger that is gone.
 */
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatMenuModule, MatMenuTrigger } from '@angular/material/menu';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { MatTooltipModule } from '@angular/material/tooltip';
import { isWarning } from '#web/core/bridge/error-texts';

/** What the history shows of one device's downloads. */
export interface DownloadHistoryEntry {
  deviceConnection: { deviceId?: number; deviceClass?: { name?: string } };
  overallProgress?: number;
  current?: { dataType: string };
  done: readonly { dataType: string; error?: string }[];
}

const showMilliseconds = 6000;

/** The header's download history. It shows itself for a moment whenever another device begins a download. */
@Component({
  selector: 'desktop-progress-bar',
  imports: [MatButtonModule, MatIconModule, MatMenuModule, MatProgressBarModule, MatTooltipModule],
  templateUrl: './progress-bar.component.html',
  styleUrl: './progress-bar.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProgressBarComponent {
  readonly downloads = input.required<readonly DownloadHistoryEntry[]>();

  private readonly trigger = viewChild.required(MatMenuTrigger);
  /**
   * Never goes down: if the list shrinks from 3 to 2 and returns to 3, the menu stays closed until
   * there are 4.
   */
  private highestCount = 0;
  private closing?: ReturnType<typeof setTimeout>;

  protected readonly entries = computed(() =>
    this.downloads().map(({ deviceConnection: { deviceClass, deviceId }, overallProgress, current, done }) => ({
      device: `${deviceClass?.name ?? ''} ${deviceId}`,
      progress: overallProgress,
      currentType: current?.dataType,
      // After a warning the data is on this computer; only its upload failed.
      failedType: done.find(({ error }) => error && !isWarning(error))?.dataType,
    })),
  );

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.closing));
    // Runs after rendering because the required trigger exists only once the view does.
    afterRenderEffect(() => {
      const count = this.downloads().length;
      if (count <= this.highestCount) return;
      this.highestCount = count;
      // Keeps signals read while opening from becoming reasons to run the effect again.
      untracked(() => this.showForAMoment());
    });
  }

  private showForAMoment(): void {
    this.trigger().openMenu();
    // A second device restarts the wait: with openings at 0 and 4 seconds, the menu closes at 10.
    clearTimeout(this.closing);
    this.closing = setTimeout(() => this.trigger().closeMenu(), showMilliseconds);
  }
}
