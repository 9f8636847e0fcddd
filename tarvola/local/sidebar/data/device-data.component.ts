/*
 * Hands one device's connection, the deletion service and the desktop flag to its template, and
 * has no logic of its own.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DeviceConnection } from '#common/records/devices/connection';
import { RoadService } from '#web/core/bridge/road.service';
import { DataDownloadComponent } from '../../download/data-download/data-download.component';
import { DataDeletionService } from './data-deletion.service';

/** Downloads and deletes what a collar has recorded. */
@Component({
  selector: 'desktop-device-data',
  imports: [DataDownloadComponent, MatButtonModule, MatIconModule, MatProgressSpinnerModule, MatTooltipModule],
  templateUrl: './device-data.component.html',
  styleUrl: './device-data.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceDataComponent {
  /**
   * Angular refuses to build a parent template that leaves it out.
   */
  readonly deviceConnection = input.required<DeviceConnection>();

  /**
   * Protected, because a template cannot reach private members. The state of a deletion is outside
   * the component, so a new instance finds a running one again.
   */
  protected readonly deletion = inject(DataDeletionService);
  protected readonly isDesktop = inject(RoadService).isDesktop;
}
