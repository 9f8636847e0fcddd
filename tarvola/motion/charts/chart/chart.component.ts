import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { EChartsCoreOption, EChartsType } from 'echarts/core';
import { memberOf } from '#web/shared/objects/member-of';
import { ChartLoaderService } from './chart-loader.service';

export type ChartOptions = EChartsCoreOption;

/** Percentages of the zoomed axis. */
export interface ChartZoom {
  start: number;
  end: number;
}

/**
 * A chart that fills its host. New options replace the series (one with a known `id` is updated in place) and are
 * merged into everything else, so the camera and the legend choices stay as the user left them.
 */
@Component({
  selector: 'desktop-chart',
  template: `
    <div #surface class="canvas-area" [class.is-spatial]="is3D()"></div>
    @if (failure()) {
      <p class="empty-state" role="alert">{{ failure() }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      position: relative;
      height: 100%;
      container-type: inline-size;
    }
    .canvas-area,
    .empty-state {
      position: absolute;
      inset: 0;
      overflow: hidden;
    }
    /* The camera fits the box to the height alone, so a narrow picture would lose its sides. */
    .is-spatial {
      max-height: 100cqw;
      margin-block: auto;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChartComponent {
  readonly options = input.required<ChartOptions>();
  /** Read once, when the chart is made. */
  readonly is3D = input(false, { transform: booleanAttribute });

  readonly zoomed = output<ChartZoom>();
  /** The name of the series whose point was clicked. */
  readonly seriesClicked = output<string>();

  protected readonly failure = signal('');
  private readonly surface = viewChild.required<ElementRef<HTMLElement>>('surface');
  private readonly chart = signal<EChartsType | undefined>(undefined);
  private readonly loader = inject(ChartLoaderService);
  private readonly destroyRef = inject(DestroyRef);

  constructor() {
    afterNextRender(() => {
      this.loader.create(this.surface().nativeElement, this.is3D()).then(
        (chart) => (this.destroyRef.destroyed ? chart.dispose() : this.attach(chart)),
        (error: Error) => this.failure.set(error.message),
      );
    });
    effect(() => this.chart()?.setOption(this.options(), { replaceMerge: ['series'] }));
  }

  private attach(chart: EChartsType): void {
    chart.on('datazoom', (event) => this.reportZoom(event));
    chart.on('click', ({ seriesName }) => {
      if (seriesName) this.seriesClicked.emit(seriesName);
    });
    const sizeObserver = new ResizeObserver(() => chart.resize());
    sizeObserver.observe(this.surface().nativeElement);
    this.destroyRef.onDestroy(() => {
      sizeObserver.disconnect();
      chart.dispose();
    });
    this.chart.set(chart);
  }

  private reportZoom(event: unknown): void {
    // The wheel reports a batch, the slider a single change.
    const change = memberOf(memberOf(event, 'batch'), '0') ?? event;
    this.zoomed.emit({ start: Number(memberOf(change, 'start')), end: Number(memberOf(change, 'end')) });
  }
}
