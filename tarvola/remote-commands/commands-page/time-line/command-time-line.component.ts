/*
 * Turns the state of a command into three slots of a time line: its creation and up to two later
 * stages. The stages are constants shared by all commands, so they carry functions for their
 * detail lines, and these run only when the component combines a stage with its current command.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import type { CommandState } from '#common/records/enumerations/command';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import { Translator } from '#web/shared/format/translator';
import { creationText } from '../command-states';

interface Stage {
  icon: string;
  tone: 'success' | 'failure' | 'waiting';
  label: string;
  /**
   * Absent for a stage that has nothing more to tell; its lines are then undefined, not an empty
   * list.
   */
  details?: (command: CustomerCommandDto) => string[];
}

/**
 * A count of zero or none gives no line at all, where 3 gives "Attempts 3".
 */
const attempts = ({ remoteSendAttempts: count }: CustomerCommandDto) => (count ? [`Attempts ${count}`] : []);
const responseTime = (command: CustomerCommandDto) => [Translator.utcDate(command.receivedResponseTime)];
const success = (label: string, details: Stage['details']): Stage => ({
  icon: 'check_circle',
  tone: 'success',
  label,
  details,
});
const failure = (label: string, details?: Stage['details']): Stage => ({
  icon: 'cancel',
  tone: 'failure',
  label,
  details,
});

const created = success('Created', (command) => [creationText(command)]);
const sent = success('Sent', (command) => [...attempts(command), Translator.utcDate(command.sendToDeviceTime)]);
const unanswered: Stage = { icon: 'more_horiz', tone: 'waiting', label: 'Not yet acknowledged' };

/** The stages that follow the creation. */
const laterStages: Partial<Record<CommandState, Stage[]>> = {
  SENT_TO_SERVER: [sent, unanswered],
  SENT_TO_DEVICE: [sent, unanswered],
  ACKNOWLEDGED: [sent, success('Acknowledged', responseTime)],
  FAILED_EXPIRED: [sent, failure('Failed expired', responseTime)],
  FAILED_ON_DEVICE: [sent, failure('Failed on device', responseTime)],
  FAILED_SENDING_TO_SERVER: [failure('Failed sending')],
  FAILED_SENDING_TO_DEVICE: [failure('Failed sending')],
  CANCELED: [{ ...failure('Canceled', attempts), icon: 'sync_problem' }],
};

/** Where a command stands: created, sent, answered. A stage that it has not reached is an empty card. */
@Component({
  selector: 'rc-command-time-line',
  imports: [MatIconModule],
  templateUrl: './command-time-line.component.html',
  styleUrl: './command-time-line.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CommandTimeLineComponent {
  readonly command = input.required<CustomerCommandDto>();

  protected readonly stages = computed(() => {
    // The table is partial: a state without an entry gives undefined here, and both later slots
    // stay empty.
    const later = laterStages[this.command().commandState];
    // The result has three slots whatever the state. CANCELED has a single later stage, so its
    // third slot is undefined, while SENT_TO_DEVICE fills all three, the last with "Not yet
    // acknowledged". Empty detail texts are dropped before they reach the template.
    return [created, later?.at(0), later?.at(1)].map(
      (stage) => stage && { ...stage, lines: stage.details?.(this.command()).filter(Boolean) },
    );
  });
}
