import { Injectable, signal } from '@angular/core';
import type { CameraScheduleRuleDto, ScheduleDto } from '#common/records/schedules/schedule';
import { newCameraRule } from '../../model/camera-rule';
import type { DraftCameraRule } from '../../model/rule-map';
import { type CameraAbilities, cameraScheduleErrors } from './camera-rule-checks';
import { EditedSchedule } from './edited-schedule';

/** The camera schedule while it is edited. */
@Injectable({ providedIn: 'root' })
export class CameraScheduleService extends EditedSchedule<CameraScheduleRuleDto> {
  readonly scheduleType = 'CAMERA';
  protected readonly hasEmptySchedule = true;
  /** Set by the host. Without them any format and trigger passes. */
  readonly abilities = signal<CameraAbilities | undefined>(undefined);
  /** While it is set, a rule is complete without a capture format. */
  readonly hideCameraFormat = signal(false);

  isRuleFilled(rule: DraftCameraRule): boolean {
    const trigger = rule.cameraScheduleRuleMainTrigger;
    const required = [
      rule.startTime,
      rule.endTime,
      rule.onTime,
      rule.cycleTime,
      rule.cameraScheduleRuleType,
      rule.size,
    ];
    return (
      [...required, trigger].every(Boolean) &&
      (rule.mainTriggerValue != null || trigger === 'HIGH_ACTIVITY') &&
      (rule.cameraFormatId != null || this.hideCameraFormat())
    );
  }

  toDeviceSchedule(): ScheduleDto {
    return { scheduleType: this.scheduleType, userDefined: true, cameraScheduleRules: this.editedRules() };
  }

  protected findErrors(): string[] {
    return cameraScheduleErrors(this.ruleList(), this.isWrittenByShell(), this.abilities());
  }

  protected newRule(): DraftCameraRule {
    return newCameraRule();
  }

  /** The other rules keep their indexes. */
  protected removeOneRule(index: number): void {
    const { [index]: _removed, ...others } = this.rules();
    this.publish(others);
  }
}
