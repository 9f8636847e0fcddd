/*
 * Turns the loaded samples into a 3D point chart and fits a sphere to each recording's points.
 * Data flows from chartData through samples and clouds to options. An effect watches samples, runs
 * the fits and writes offsetResults, which flows back into clouds but not into samples, so a
 * finished fit redraws the chart without starting another one.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { finalize, forkJoin, map, noop, type Subscription } from 'rxjs';
import type { Vector3 } from '#common/records/geometry';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ColorPickerWindowComponent } from '#web/shared/inputs/color-picker/color-picker-window.component';
import { MotionDataService } from '../../data/motion-data.service';
import { MotionSessionService } from '../../sessions/motion-session.service';
import { TimeSliderComponent } from '../../time/time-slider/time-slider.component';
import { ChartComponent } from '../chart/chart.component';
import { MotionGraphService, type Sphere } from '../motion-graph.service';
import { OffsetBadgeComponent } from '../offset-badge/offset-badge.component';
import { ZoomWindow } from '../zoom-window';
import { type Cloud, scatterOptions, scatterPoints } from './scatter-options';

/**
 * A sphere has four unknowns, three for its centre and one for its radius, so fewer points cannot
 * settle one.
 */
const leastPointsOfSphere = 4;

/** Every sample of the selected recordings as a point in space, with the sphere that shows each sensor's offset. */
@Component({
  selector: 'desktop-motion-scatter',
  imports: [
    ChartComponent,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
    OffsetBadgeComponent,
    TimeSliderComponent,
  ],
  templateUrl: './motion-scatter.component.html',
  styleUrl: './motion-scatter.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MotionScatterComponent {
  private readonly dataService = inject(MotionDataService);
  private readonly sessionService = inject(MotionSessionService);
  private readonly graph = inject(MotionGraphService);
  private readonly dialogService = inject(DialogService);

  /**
   * ZoomWindow calls inject and takeUntilDestroyed while it is built, so it must be created in an
   * injection context such as this field initializer.
   */
  protected readonly zoomWindow = new ZoomWindow();
  protected readonly showOffsets = signal(true);
  protected readonly isEstimating = signal(false);
  private readonly offsetResults = signal<ReadonlyMap<string, Sphere>>(new Map());

  /** While zoomed, only the samples of the window. */
  private readonly samples = computed(() =>
    [...this.dataService.chartData()].map(([id, pieces]) => ({
      id,
      points: scatterPoints(this.dataService.zoomData.get(id) ?? pieces),
    })),
  );

  /**
   * Colour and sphere are joined here and not in samples, because the effect depends on samples
   * and would otherwise restart at its own result.
   */
  private readonly clouds = computed(() =>
    this.samples().map(({ id, points }): Cloud => ({
      id,
      points,
      color: this.sessionService.getColor(id),
      sphere: this.offsetResults().get(id),
    })),
  );

  protected readonly options = computed(() => scatterOptions(this.clouds(), this.graph));
  /**
   * Clouds without a sphere drop out, which also leaves sphere defined for the type checker.
   */
  protected readonly offsetList = computed(() =>
    this.clouds().flatMap(({ id, color, sphere }) => (sphere ? [{ id, color, sphere }] : [])),
  );

  constructor() {
    effect((onCleanup) => {
      // Hidden offsets give an empty list, for which estimate clears the stored spheres.
      const samples = this.showOffsets() ? this.samples() : [];
      // Signals read while the fits are set up must not become dependencies of the effect.
      const estimate = untracked(() => this.estimate(samples));
      // Runs before the next pass and on destroy, so a slow fit of old samples cannot overwrite a
      // newer one. Unsubscribing also triggers finalize, which resets isEstimating before the next
      // estimate sets it again.
      onCleanup(() => estimate?.unsubscribe());
    });
  }

  protected pickColor(id: string): void {
    const color = this.sessionService.getColor(id);
    if (!color) return;
    this.dialogService.open(ColorPickerWindowComponent, {
      data: color,
      afterConfirm: (picked) => this.sessionService.updateColor(id, picked),
    });
  }

  private estimate(clouds: readonly Cloud[]): Subscription | undefined {
    const fits = clouds
      .filter(({ points }) => points.length >= leastPointsOfSphere)
      .flatMap(({ id, points }) => {
        // The time in fourth place is dropped, since the fit works on positions alone.
        const fit = this.graph.estimateOffset(points.map(([x, y, z]): Vector3 => [x, y, z]));
        return fit ? [fit.pipe(map((sphere) => [id, sphere] as const))] : [];
      });
    if (fits.length === 0) {
      this.offsetResults.set(new Map());
      return undefined;
    }
    this.isEstimating.set(true);
    // The spheres are put in place together, once the last fit has completed.
    return forkJoin(fits)
      .pipe(finalize(() => this.isEstimating.set(false)))
      .subscribe({ next: (results) => this.offsetResults.set(new Map(results)), error: noop });
  }
}
