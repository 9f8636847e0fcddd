/*
 * Derives short labels from the parts of a remote command: its device command, schedules,
 * parameters and virtual fences. Each part has its own method that copes with a missing command,
 * and the combined methods join their results in a fixed order. The service keeps no state, so the
 * same command and parameter list give the same labels as long as the translator does.
 */
import { Injectable } from '@angular/core';
import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';
import { Translator } from '#web/shared/format/translator';

export interface CommandContent<Fence = unknown> {
  deviceCommand?: { deviceCommandType?: string; data?: string };
  schedules?: readonly { scheduleType?: string }[];
  parameterDataList?: readonly Pick<ParameterDataEntry, 'parameterId'>[];
  virtualFenceConstructionRules?: readonly Fence[];
}

export type ParameterNames = readonly Pick<ParameterDto, 'id' | 'name' | 'subcategory'>[] | undefined;

type OptionalCommand = CommandContent | null | undefined;

/**
 * The fences that a command sets; none at all removes those of the collar. An empty list beside other content does not:
 * what was read from a collar without fences has one, too.
 */
export function commandedFences<Fence>(command: CommandContent<Fence>): readonly Fence[] | undefined {
  const { virtualFenceConstructionRules: fences, deviceCommand, schedules, parameterDataList } = command;
  // An empty fence list alone comes back as an empty list, which getVirtualFenceString shows as
  // "Remove Fences". The same list beside one schedule gives undefined and no label. Empty
  // schedule or parameter lists do not count as other content.
  return fences?.length || !(deviceCommand || schedules?.length || parameterDataList?.length) ? fences : undefined;
}

/** Says in a few words what a remote command carries. */
@Injectable({ providedIn: 'root' })
export class CommandContentService {
  getCommandString(command: OptionalCommand): string | undefined {
    return Translator.deviceCommand(command?.deviceCommand);
  }

  getScheduleStrings(command: OptionalCommand): string[] {
    return (command?.schedules ?? []).map(({ scheduleType }) => `${scheduleType} Schedule`);
  }

  getParameterStrings(command: OptionalCommand, parameters: ParameterNames): string[] {
    return (command?.parameterDataList ?? []).map(({ parameterId }) => {
      // While the parameters are undefined, or if the id is not among them, the label is the id
      // itself, so the entry does not vanish.
      const parameter = parameters?.find(({ id }) => id === parameterId);
      return parameter ? `${parameter.subcategory ?? ''} ${parameter.name}` : String(parameterId);
    });
  }

  getVirtualFenceString(command: OptionalCommand): string | undefined {
    // The check lets null and undefined through before commandedFences, which takes its argument
    // apart and would throw on them.
    const fences = command && commandedFences(command);
    if (!fences) return undefined;
    return fences.length > 0 ? 'Virtual Fence' : 'Remove Fences';
  }

  getCombinedStrings(command: OptionalCommand, parameters: ParameterNames): string[] {
    // Only undefined is filtered out; an empty string from one of the parts would stay as an
    // entry.
    return [
      this.getCommandString(command),
      ...this.getScheduleStrings(command),
      ...this.getParameterStrings(command, parameters),
      this.getVirtualFenceString(command),
    ].filter((text) => text !== undefined);
  }

  getCombinedString(command: OptionalCommand, parameters: ParameterNames): string {
    return this.getCombinedStrings(command, parameters).join('  ');
  }
}
