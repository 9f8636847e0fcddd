/*
 * Draws the course of a refinement as a line with one coloured marker for each trial. The steps of
 * the row become a list of costs that starts with the baseline, and this list feeds the points,
 * the axis range and the tooltips alike. Because of that extra first entry, cost number i belongs
 * to step number i - 1 in the array, which each index lookup has to respect.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { DrCalibrationDto, DrRefineStepDto } from '#common/records/motion/calibration';
import { escapeHtml } from '#web/shared/format/escape-html';
import { ChartComponent, type ChartOptions } from '../../charts/chart/chart.component';
import { costBefore } from './refinement';

const colors = { baseline: '#1e88e5', improved: '#2e9e5b', rejected: '#d8303e', line: '#95a1b2', muted: '#636363' };

/** The cost of each trial of one part's refinement, after the cost that it began with. */
@Component({
  selector: 'desktop-refine-cost-graph',
  imports: [ChartComponent],
  template: `
    @if (options(); as options) {
      <figure class="surface">
        <figcaption class="small muted">Drift Improvements</figcaption>
        <desktop-chart [options]="options" />
      </figure>
    }
  `,
  styles: `
    figure {
      display: grid;
      grid-template-rows: auto 1fr;
      box-sizing: border-box;
      width: 280px;
      height: 180px;
      margin: 0;
      padding: 8px;
    }
    figcaption {
      text-transform: uppercase;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RefineCostGraphComponent {
  readonly row = input.required<DrCalibrationDto>();

  protected readonly options = computed(() => {
    const steps = this.row().refineSteps;
    // Without steps there is no first result to take a baseline from, and undefined keeps the
    // template from drawing the figure.
    return steps.length > 0 ? costGraphOptions(steps) : undefined;
  });
}

function costGraphOptions(steps: readonly DrRefineStepDto[]): ChartOptions {
  // Holds one entry more than steps. A first trial with cost 8 and deltaCost -2 gives a baseline
  // of 8 - (-2) = 10, so the list starts 10, 8.
  const costs = [costBefore(steps[0].result), ...steps.map(({ result }) => result.cost)];
  // Must stay parallel to costs, since the series picks the colour by the same index.
  const markerColors = [
    colors.baseline,
    ...steps.map(({ didImprove }) => colors[didImprove ? 'improved' : 'rejected']),
  ];
  const lowest = Math.min(...costs);
  const highest = Math.max(...costs);
  // A tenth of the spread, but at least 0.1, so that equal costs still get an axis with some
  // height. Costs from 8 to 10 give 0.2 and an axis from 7.8 to 10.2.
  const margin = Math.max(0.1 * (highest - lowest), 0.1);

  const tooltipOf = (index: number) => {
    const cost = `Cost: ${costs[index].toFixed(4)}`;
    if (index === 0) return ['<b>Baseline Configuration</b>', cost];
    // Index 0 has returned above, so index - 1 is a valid step here. The key is escaped because
    // the tooltip is rendered as HTML.
    const { key, value, didImprove } = steps[index - 1];
    return [
      `<b>Step ${index}: ${escapeHtml(key)}</b>`,
      `Value: ${value == null ? '-' : Number(value).toFixed(4)}`,
      cost,
      `<b style="color: ${colors[didImprove ? 'improved' : 'muted']}">${didImprove ? 'IMPROVED' : 'NO IMPROVEMENT'}</b>`,
    ];
  };

  // The x axis counts trials, with 0 for the baseline. Its interval is rounded up to keep the
  // labels few: 12 steps give ceil(12 / 5) = 3, hence 0, 3, 6, 9 and 12.
  return {
    animation: false,
    grid: { top: 10, right: 12, bottom: 22, left: 44 },
    tooltip: {
      trigger: 'axis',
      confine: true,
      textStyle: { fontSize: 11 },
      // An axis tooltip receives an array with one entry for each series; there is one series, so
      // the first entry is enough.
      formatter: ([{ dataIndex }]: { dataIndex: number }[]) => tooltipOf(dataIndex).join('<br>'),
    },
    xAxis: {
      type: 'value',
      min: 0,
      max: steps.length,
      interval: Math.ceil(steps.length / 5),
      splitLine: { show: false },
    },
    yAxis: {
      type: 'value',
      min: Number((lowest - margin).toFixed(4)),
      max: Number((highest + margin).toFixed(4)),
      axisLabel: { hideOverlap: true, formatter: (cost: number) => cost.toFixed(2) },
      splitLine: { lineStyle: { type: 'dashed' } },
    },
    series: [
      {
        type: 'line',
        smooth: true,
        symbol: 'circle',
        symbolSize: 6,
        lineStyle: { color: colors.line },
        data: costs.map((cost, index) => ({ value: [index, cost], itemStyle: { color: markerColors[index] } })),
      },
    ],
  };
}
