import type { Observable } from 'rxjs';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';

export interface RemoteCommandModalData {
  /** False offers what a handheld terminal can set, in place of what the cloud can. */
  remote?: boolean;
  /** Fixed collars, no validation, no fence, no drop-offs and no short-header limits. */
  isTerminal?: boolean;
  /** True only shows the content. False takes the given parameters as edits; absent, as loaded values. */
  readonly?: boolean;
  /** For the title only. */
  isEditTerminalCommand?: boolean;
  /** The given schedules are the baseline, not pending changes. */
  updateDefault?: boolean;
  selectedDeviceIds?: readonly number[];
  schedules?: readonly ScheduleDto[];
  parameterDataList?: readonly ParameterDataEntry[];
  virtualFenceConstructionRules?: readonly VirtualFenceConstructionRuleDto[];
  /** Takes the place of the cloud. It delivers once when all is written, and reports its own failures. */
  onWriteTerminalCommand?: (commands: CustomerNewRemoteCommandDto[]) => Observable<unknown>;
}
