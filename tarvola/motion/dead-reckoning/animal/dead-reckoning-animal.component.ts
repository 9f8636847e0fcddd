/*
 * Offers a session's full time range and, where it has a deployment with enough fixes, the range
 * on the animal. Choosing one adds the session for calibration through the control service, then
 * reloads the session list and tells the parent to move on. The isAdding signal blocks a second
 * choice in the meantime.
 */
import { ChangeDetectionStrategy, Component, computed, DestroyRef, inject, input, output, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDividerModule } from '@angular/material/divider';
import { MatIconModule } from '@angular/material/icon';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { loadInto } from '#web/core/requests/load-into';
import { Translator } from '#web/shared/format/translator';
import { type TimeWindow, windowOf } from '../../time/time-span';
import { DeadReckoningControlService } from '../dead-reckoning-control.service';
import { DeadReckoningSessionService } from '../dead-reckoning-session.service';
import { fixesWithin, windowOfFixes } from '../fixes';
import { DeadReckoningInfoBoxComponent } from '../info/dead-reckoning-info-box.component';
import type { InfoId } from '../info/info-items';

/** Chooses which of a session's data is calibrated: the time on the animal, or all of it. */
@Component({
  selector: 'desktop-dead-reckoning-animal',
  imports: [DeadReckoningInfoBoxComponent, MatButtonModule, MatDividerModule, MatIconModule],
  templateUrl: './dead-reckoning-animal.component.html',
  styleUrl: './dead-reckoning-animal.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeadReckoningAnimalComponent {
  readonly session = input.required<DrSessionDto>();

  readonly switchToCalibration = output();

  private readonly sessionService = inject(DeadReckoningSessionService);
  private readonly control = inject(DeadReckoningControlService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly infoKeys: InfoId[] = ['general', 'deployment'];
  protected readonly isAdding = signal(false);
  protected readonly fullRange = computed(() => rangeText(windowOf(this.session())));

  protected readonly deployedRange = computed(() => {
    const session = this.session();
    if (!session.deployment) return undefined;
    // A deployment without an end date is taken to last until the end of the session.
    const deployed = { start: session.deployment.startDate, end: session.deployment.endDate ?? session.endDate };
    const fixes = fixesWithin(this.sessionService.selectedPositions(), windowOf(session));
    // The range comes from the fixes found inside the deployment and not from its dates, so it
    // shows the time that positions cover.
    const range = windowOfFixes(fixesWithin(fixes, deployed));
    // A window without length, with start equal to end, counts as no range.
    return range && range.start < range.end ? rangeText(range) : undefined;
  });

  protected assignAnimal(): void {
    this.provider.assignAnimal(this.session().collarId, this.session().deployment);
  }

  protected onSwitch(useDeployment: boolean, { currentTarget }: Event): void {
    // Takes the focus off the clicked element, even when the call is then ignored.
    if (currentTarget instanceof HTMLElement) currentTarget.blur();
    if (this.isAdding()) return;
    // Kept for comparison in moveOn, as the input may hold another session by then.
    const session = this.session();
    const moveOn = () => {
      this.sessionService.load();
      // The list is reloaded in any case, but the parent is told only if this component still
      // exists and shows the same session. An output must not emit after destruction, and a user
      // who has gone to another session should not be moved on.
      if (!this.destroyRef.destroyed && session === this.session()) this.switchToCalibration.emit();
    };
    loadInto(this.control.add(session, useDeployment), moveOn, this.isAdding);
  }
}

/**
 * Cuts each date text to its first 16 characters, so a change in the format of utcDate also
 * changes what is left.
 */
function rangeText({ start, end }: TimeWindow): string {
  return [start, end].map((time) => Translator.utcDate(time).slice(0, 16)).join(' - ');
}
