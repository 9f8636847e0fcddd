/*
 * Edits what a camera rule captures. The stored rule is the source of truth: show copies it into
 * the form, and each handler turns a change into a partial rule that it emits through edited. The
 * form is thus a working copy, and mode and sizeText follow the stored rule instead of the
 * controls. Lengths, counts and intervals are brought into range before they are emitted, so
 * out-of-range typing does not leave through these handlers.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { clamp } from '#common/clamp';
import type { CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import { MAX_PHOTO_INTERVAL_SECONDS, PHOTO_COUNT, VIDEO_SECONDS } from '#common/records/schedules/schedule-bounds';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderGroupComponent } from '#web/shared/header/header-group/header-group.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import type { DraftCameraRule } from '../../../model/rule-map';
import type { CameraFormatOption } from '../../../schedules/cameras-format.service';
import { PopUpEditor } from '../../pop-up-editor';
import { type Unit, UnitFieldsComponent } from '../../unit-fields/unit-fields.component';
import { labelOf, MODE_OPTIONS, PRIORITY_OPTIONS } from '../camera-options';
import { getSizeString } from '../camera-texts';

const usualVideoSeconds = 10;
/**
 * Serves both as the lower bound of the photo interval and as the value a rule gets when it has no
 * interval to keep.
 */
const shortestPhotoInterval = 15;
const standardPriority = 1;

/** What a camera rule records: a video or a series of photos, in which format. */
@Component({
  selector: 'rc-camera-capture',
  imports: [HeaderFieldComponent, HeaderGroupComponent, HeaderItemComponent, UnitFieldsComponent],
  templateUrl: './camera-capture.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CameraCaptureComponent extends PopUpEditor<DraftCameraRule> {
  /** Those of the rule's mode. */
  readonly cameraFormatsOptions = input.required<readonly CameraFormatOption[]>();
  readonly hideCameraFormat = input(false);

  protected readonly modeOptions = MODE_OPTIONS;
  protected readonly priorityOptions = PRIORITY_OPTIONS;
  protected readonly photoCount = PHOTO_COUNT;
  protected readonly labelOf = labelOf;
  /**
   * The field limits alone do not bound the sum: 1 hour, 59 minutes and 59 seconds make 7199
   * seconds. The update methods therefore clamp the total once more.
   */
  protected readonly units: Record<'video' | 'interval', Unit[]> = {
    video: [
      { label: 'Hours', size: 3600, max: 1 },
      { label: 'Minutes', size: 60, max: 59 },
      { label: 'Seconds', max: 59 },
    ],
    interval: [
      { label: 'Minutes', size: 60, max: 3 },
      { label: 'Seconds', max: 59 },
    ],
  };
  /**
   * Undefined stands for a choice the draft has not made yet. With nonNullable, a reset returns to
   * that undefined instead of null.
   */
  protected readonly form = new FormGroup({
    cameraScheduleRuleType: new FormControl<CameraScheduleRuleType | undefined>(undefined, { nonNullable: true }),
    size: new FormControl<number | null>(null),
    cameraFormatId: new FormControl<number | undefined>(undefined, { nonNullable: true }),
    videoRecordMode: new FormControl<number | undefined>(undefined, { nonNullable: true }),
  });

  protected readonly mode = computed(() => this.stored().cameraScheduleRuleType);
  protected readonly sizeText = computed(() => getSizeString(this.stored()));

  /**
   * An undefined field clears its control, so nothing of a previous rule lingers. The photo
   * interval has no control here; it reaches updatePhotoInterval as a number of seconds.
   */
  protected show({ cameraScheduleRuleType, size, cameraFormatId, videoRecordMode }: DraftCameraRule): void {
    this.form.patchValue({ cameraScheduleRuleType, size, cameraFormatId, videoRecordMode });
  }

  /**
   * Resets the size with the mode: 10 seconds for a video, 1 for photos. A stored priority
   * survives when the mode is set to video and falls back to 1, while photos clear it.
   */
  protected onModeChanged(): void {
    const { cameraScheduleRuleType } = this.form.value;
    const { videoRecordMode = standardPriority } = this.stored();
    // A number of photos says nothing of a video's length.
    this.edited.emit(
      cameraScheduleRuleType === 'VIDEO'
        ? { cameraScheduleRuleType, size: usualVideoSeconds, videoRecordMode }
        : { cameraScheduleRuleType, size: 1, videoRecordMode: undefined },
    );
  }

  protected updateVideoLength(seconds: number): void {
    this.edited.emit({ size: clamp(seconds, ...VIDEO_SECONDS) });
  }

  /** At once, because the interval's fields appear with the second photo. */
  protected updatePhotoCount(): void {
    // An emptied field counts as 0 and is lifted to the lower bound, and fractions are dropped:
    // 2.7 becomes 2, -4 becomes 1 and 500 becomes 100.
    const size = clamp(Math.trunc(this.form.value.size ?? 0), ...PHOTO_COUNT);
    // From two photos on, a stored interval is kept; a single photo puts it back to 15 seconds.
    // With 180 stored, going from 3 to 5 photos keeps 180, and going to 1 and back to 3 gives 15.
    this.edited.emit({
      size,
      pictureInterval: (size > 1 && this.stored().pictureInterval) || shortestPhotoInterval,
    });
  }

  protected updatePhotoInterval(seconds: number): void {
    this.edited.emit({ pictureInterval: clamp(seconds, shortestPhotoInterval, MAX_PHOTO_INTERVAL_SECONDS) });
  }
}
