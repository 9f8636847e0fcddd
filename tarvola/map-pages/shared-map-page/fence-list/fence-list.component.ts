/*
 * Turns the polygons of the fence service into rows and sends the user's actions back to that
 * service. It keeps no copy of the fences: a change in the service recomputes the rows, and the
 * handlers name a fence by its inside point rather than by an index. Deleting takes a detour
 * through a confirmation dialog, while editing and choosing the area act at once.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { DrawingManagerService } from '#web/map/shared/drawing-manager.service';
import { truncateLabel } from '#web/map/shared/truncate-label';
import { fenceKey, type FencePolygon } from '#web/map/virtual-fence/fence-polygon';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { SharedMapDeleteDialogComponent } from '../delete-dialog/shared-map-delete-dialog.component';

const nameLength = 8;

/** The fences of the fence service, with all that the user can do to them. */
@Component({
  selector: 'sm-fence-list',
  imports: [AlertComponent, MatButtonModule, MatButtonToggleModule, MatIconModule, MatTooltipModule],
  templateUrl: './fence-list.component.html',
  styleUrl: './fence-list.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FenceListComponent {
  readonly collarCount = input(0);
  readonly showOverrideWarning = input<boolean>();

  protected readonly fences = inject(VirtualFenceService);
  private readonly drawingManager = inject(DrawingManagerService);
  private readonly dialogService = inject(DialogService);

  /**
   * The key comes from the inside point alone, so renaming a fence does not change it. The whole
   * fence stays in the row beside its label, because the actions need its point.
   */
  protected readonly rows = computed(() =>
    this.fences
      .allPolygons()
      .map((fence) => ({ fence, key: fenceKey(fence.insidePoint), ...truncateLabel(fence.name, nameLength) })),
  );

  /**
   * No change may start while the service is read-only, while another edit is under way, or while
   * the drawing tool is measuring a distance.
   */
  protected readonly canStartChange = computed(
    () =>
      !this.fences.readonly() &&
      !this.fences.isEditMode() &&
      this.drawingManager.activeDrawingMode() !== 'distance-measurement',
  );

  /**
   * Passes the point's coordinates together with the side that it marks at present, under the name
   * that the service uses for it.
   */
  protected edit({ insidePoint, isPointInside }: FencePolygon): void {
    this.fences.startEditingPolygon({ ...insidePoint, currentPointType: isPointInside });
  }

  /**
   * The service takes the new side in the form of a toggle's change event, hence the wrapping:
   * true becomes event.value true, for the inside.
   */
  protected chooseArea({ insidePoint }: FencePolygon, isInside: boolean): void {
    this.fences.virtualFencePointChanged({ ...insidePoint, event: { value: isInside } });
  }

  protected confirmDeletion(selectedFence: FencePolygon): void {
    this.dialogService.open(SharedMapDeleteDialogComponent, {
      data: { selectedFence },
      // Runs on confirmation, with the point that the dialog gives back and not with one read from
      // selectedFence here.
      afterConfirm: (point) => this.fences.deletePolygon(point),
    });
  }
}
