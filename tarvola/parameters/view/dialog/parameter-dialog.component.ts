/*
 * Shows a device's parameter data in a dialog, with a choice of access rights and a full-screen
 * switch. The data handed to the dialog fills a parameter data service of its own, which has to
 * happen in the constructor, before the view inside is rendered. Choice and screen mode are local
 * signals, and the size is set on the surrounding dialog pane.
 */
import { afterNextRender, ChangeDetectionStrategy, Component, ElementRef, inject, signal } from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import type {
  ParameterCategoryDto,
  ParameterConfigDto,
  ParameterDataEntry,
  ParameterDto,
  SubsystemDto,
} from '#common/records/catalogue/parameter';
import { UserAccess } from '#common/records/enumerations/catalogue';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { dialogPaneOf, fullScreenDialogConfig, resizeDialog, wideDialogConfig } from '#web/shared/dialog/dialog-sizes';
import { ParameterDataService } from '../../display/parameter-data.service';
import { ParameterViewComponent } from '../parameter-view.component';

export interface ParameterDialogData {
  parameterDataList: readonly ParameterDataEntry[];
  parameters?: readonly ParameterDto[];
  categories?: readonly ParameterCategoryDto[];
  subsystems?: readonly SubsystemDto[];
  idDevice?: number;
  deviceName?: string;
  deviceTypeParameterConfig?: readonly ParameterConfigDto[];
}

type AccessChoice = 'customer' | 'all';

/**
 * The narrower choice leaves out every other right that the enumeration has; the wider one takes
 * them all, including any added later.
 */
const accessByChoice: Record<AccessChoice, UserAccess[]> = {
  customer: ['WRITE_LOCAL', 'WRITE_REMOTE', 'READ_REMOTE'],
  all: Object.values(UserAccess),
};

/**
 * The height comes after the spread, so it replaces one from the shared configuration.
 */
const normalSize = { ...wideDialogConfig, height: '600px' };

/** All parameters of one device, for reading. */
@Component({
  selector: 'quillmark-parameter-dialog',
  imports: [CardComponent, MatButtonToggleModule, ParameterViewComponent],
  providers: [ParameterDataService],
  templateUrl: './parameter-dialog.component.html',
  styles: ':host { --card-padding: 0; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterDialogComponent extends DialogContent<ParameterDialogData> {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * A name "Tag" with id 12 gives "Tag 12 - Parameter". An empty name falls back to "Device",
   * whereas an id of 0 is shown.
   */
  protected readonly title = `${this.data.deviceName || 'Device'} ${this.data.idDevice ?? ''} - Parameter`;
  protected readonly accessByChoice = accessByChoice;
  protected readonly choice = signal<AccessChoice>('customer');
  protected readonly isFullScreen = signal(false);

  constructor() {
    super();
    // The service is provided by this component, so each open dialog fills its own instance and
    // does not disturb another's data.
    inject(ParameterDataService).init(this.data.parameterDataList);
    // With a height of its own the dialog does not jump whenever a category opens.
    afterNextRender(() => {
      // Fills in a height only where the pane has none or merely fits its content. Any other
      // height stays, and without a pane nothing happens.
      const style = dialogPaneOf(this.element)?.style;
      if (style && ['', 'fit-content'].includes(style.height)) style.height = normalSize.height;
    });
  }

  /**
   * The signal informs the template and the call sizes the pane, so both must change together.
   * Leaving full screen asks for the normal size, including its fixed height.
   */
  protected setFullScreen(isFullScreen: boolean): void {
    this.isFullScreen.set(isFullScreen);
    resizeDialog(this.element, isFullScreen ? fullScreenDialogConfig : normalSize);
  }
}
