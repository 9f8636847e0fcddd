/*
 * Draws the selected recordings as a zoomable time chart. The options are computed from the loaded
 * data and the bounds of the zoom window. A zoom by the user comes back as percentages, is turned
 * into times and moves that window, without itself causing a new drawing.
 */
import { ChangeDetectionStrategy, Component, computed, inject, untracked } from '@angular/core';
import { MotionDataService } from '../../data/motion-data.service';
import { fromPercentages, toPercentages } from '../../time/time-span';
import { ChartComponent, type ChartOptions, type ChartZoom } from '../chart/chart.component';
import { MotionGraphService } from '../motion-graph.service';
import { ZoomWindow } from '../zoom-window';
import { graphSeries } from './graph-series';

/** The selected recordings over time. */
@Component({
  selector: 'desktop-motion-graph',
  imports: [ChartComponent],
  template:
    '<desktop-chart role="img" aria-label="Motion samples over time" [options]="options()" (zoomed)="onZoom($event)" />',
  styles: ':host { display: block; height: 100% }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MotionGraphComponent {
  private readonly dataService = inject(MotionDataService);
  private readonly graph = inject(MotionGraphService);
  /**
   * Belongs to this graph alone, unlike the injected services.
   */
  private readonly zoomWindow = new ZoomWindow();

  /**
   * Runs again when the chart data or the bounds change. The span is read untracked, so moving the
   * zoom does not trigger it.
   */
  protected readonly options = computed((): ChartOptions => {
    const series = graphSeries(this.dataService.chartData(), this.graph);
    const bounds = this.zoomWindow.bounds();
    // The chart moves its own zoom; it is drawn again only when the finer samples are in.
    const span = untracked(this.zoomWindow.span);
    // Labels follow the visible span if there is one, so a short span gets finer times than the
    // full range would.
    const labelled = span ?? bounds;
    // Without bounds this is undefined, and spreading it below adds nothing to the sliders.
    const zoom = bounds && toPercentages(span, bounds);
    return {
      useUTC: true,
      animation: false,
      grid: { top: 48, right: 24, bottom: 100, left: 56 },
      legend: { type: 'scroll', top: 10, left: 'center', data: [...new Set(series.map(({ name }) => name))].sort() },
      tooltip: this.graph.tooltip(),
      xAxis: { ...this.graph.xAxis(labelled?.start, labelled?.end), min: bounds?.start, max: bounds?.end },
      yAxis: { type: 'value', animation: false },
      dataZoom: [
        { type: 'slider', bottom: 14, showDetail: false, ...zoom },
        { type: 'inside', ...zoom },
      ],
      series,
    };
  });

  /**
   * Percentages mean nothing without bounds, so a zoom that arrives before they exist is dropped.
   */
  protected onZoom(zoom: ChartZoom): void {
    const bounds = this.zoomWindow.bounds();
    if (bounds) this.zoomWindow.move(fromPercentages(zoom, bounds));
  }
}
