import { Directive, effect, inject, input, model } from '@angular/core';
import { RemoteCommandsService } from '../../command/remote-commands.service';

/** Base of the schedule editors: what the schedule view tells each of them. */
@Directive({ host: { '[attr.title]': 'null' } })
export abstract class ScheduleEditor {
  protected readonly remoteCommands = inject(RemoteCommandsService);

  readonly showPreview = model(false);

  readonly readonly = input(false);
  /** Another type's schedule is being removed. */
  readonly isDisabledByEmptySchedule = input(false);
  readonly ignoreShortHeaderMessage = input(false);

  readonly showReset = input(false);
  readonly showScheduleRemove = input(true);
  readonly showLoadFromTemplates = input(false);
  readonly showImportJson = input(true);
  readonly showSaveAsTemplate = input(true);

  readonly showOverrideWarning = input(false);
  readonly warningMessages = input<readonly string[]>();
  readonly hideRules = input(false);

  readonly isRulesDeletable = input(false);

  constructor() {
    // A display, such as the confirmation over the command dialog, must not change the limits of the editor beneath it.
    effect(() => {
      if (!this.readonly()) this.remoteCommands.ignoreShortHeaderMessage.set(this.ignoreShortHeaderMessage());
    });
  }
}
