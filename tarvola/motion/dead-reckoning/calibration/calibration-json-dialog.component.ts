/*
 * Shows one calibration record as a JSON tree inside a closable card, with one level open at
 * first.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { JsonNodeComponent } from '#web/shared/dialogs/viewer-json/json-node.component';

/**
 * The template's data and close() come from DialogContent, so the class needs no body. The height
 * limit makes a long record scroll inside the card.
 */
@Component({
  selector: 'desktop-calibration-json-dialog',
  imports: [CardComponent, JsonNodeComponent],
  template: `
    <quillmark-card title="Calibration JSON" displayClose (closed)="close()">
      <quillmark-json-node body class="monospace" [value]="data" [openLevels]="1" />
    </quillmark-card>
  `,
  styles: 'quillmark-json-node { max-height: 80vh; overflow: auto }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalibrationJsonDialogComponent extends DialogContent<DrCalibrationDto> {}
