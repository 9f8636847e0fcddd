/*
 * Fills stores of its own from the data it is opened with, and lays a parameter view and a
 * schedule view over them as a preview. The constructor does the filling: parameters first, then
 * the schedules, then the fence map that belongs to the schedules. The remaining facts, such as
 * the end date and the two warnings, are worked out once from the same data, which the dialog
 * reads but does not replace.
 */
import { ChangeDetectionStrategy, Component, ElementRef, inject, model } from '@angular/core';
import { provideOwnMap } from '#web/map/shared/provide-own-map';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { fullScreenDialogConfig, resizeDialog, widerTallDialogConfig } from '#web/shared/dialog/dialog-sizes';
import { permanentEndDate } from '../../command/permanent-end';
import { provideOwnSchedules, ScheduleServices } from '../../schedules/schedule-services';
import { ScheduleViewComponent } from '../../schedules/schedule-view/schedule-view.component';
import { changesVisibility, type RemoteCommandConfirmationData, risksAirtimeCharges } from './confirmation-data';

/** Shows what is about to be transmitted. It works on stores of its own, so that Cancel finds the editor as it was. */
@Component({
  selector: 'rc-remote-command-confirmation-dialog',
  imports: [AlertComponent, CardComponent, DialogActionsComponent, ParameterViewComponent, ScheduleViewComponent],
  providers: [ParameterDataService, provideOwnSchedules(), provideOwnMap()],
  templateUrl: './remote-command-confirmation-dialog.component.html',
  host: { style: 'display: contents' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RemoteCommandConfirmationDialogComponent extends DialogContent<RemoteCommandConfirmationData, true> {
  readonly showPreview = model(true);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * These three are plain values and not signals, since they depend on the opening data alone. The
   * base class has to hold `data` before these initializers run.
   */
  protected readonly permanentEndDate = permanentEndDate(this.data.isGsmSelected);
  protected readonly risksAirtimeCharges = risksAirtimeCharges(this.data);
  protected readonly changesVisibility = changesVisibility(this.data);

  constructor() {
    super();
    const schedules = inject(ScheduleServices);
    // An absent parameter list is loaded as an empty one, so a command of schedules alone still
    // gets an initialized store.
    inject(ParameterDataService).init(this.data.parameterDataList ?? []);
    schedules.initializeSchedules(this.data.schedules);
    schedules.VIRTUAL_FENCE_MAP.initialize(this.data.virtualFenceConstructionRules, true);
  }

  /**
   * Applies one of two size presets to the dialog around this element; leaving full screen returns
   * to the wider, tall one.
   */
  protected onResized(isFullScreen: boolean): void {
    resizeDialog(this.element, isFullScreen ? fullScreenDialogConfig : widerTallDialogConfig);
  }
}
