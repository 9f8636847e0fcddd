import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { CurrentTabComponent } from './current-tab/current-tab.component';
import { MotionTabComponent } from './motion-tab/motion-tab.component';
import { NoAccessSignComponent } from './no-access-sign.component';

/** Where the desktop keeps its database and its motion files. */
@Component({
  selector: 'desktop-database-connection-dialog',
  imports: [CardComponent, CurrentTabComponent, MatTabsModule, MotionTabComponent, NoAccessSignComponent],
  templateUrl: './database-connection-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatabaseConnectionDialogComponent extends DialogContent {}
