/*
 * Keeps layers, comparison, evaluation and trackplay from disturbing each other. Comparison and
 * evaluation exclude each other: choosing animals ends evaluation, and starting evaluation clears
 * the choice. Trackplay suspends evaluation and sets the layers to its own needs;
 * `preTrackplayState` holds what to restore and also tells whether trackplay is on.
 */
import { inject, type Signal, signal } from '@angular/core';
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { MapService } from '#web/map/library/map.service';
import type { TimeSpan } from '../../time/time-span';
import type { Comparison } from './comparison';
import { Evaluation } from './evaluation';
import { Playhead } from './playhead';

type Layer = 'path' | 'speedHeatmap' | 'gps';

/** How the layers and the three modes of the results view bear on each other. */
export class ViewModes {
  private readonly mapService = inject(MapService);

  readonly deadReckoningPathActive = signal(true);
  readonly speedHeatmapActive = signal(true);
  readonly playhead = new Playhead(() => this.stopTrackplay());
  readonly evaluation: Evaluation;

  /** What trackplay gives back when it ends. A layer that the user switches meanwhile is taken out. */
  private preTrackplayState: { layers: Map<Layer, boolean>; skipped?: ReadonlySet<string> } | undefined;

  constructor(
    fixes: Signal<readonly DrPositionDto[]>,
    private readonly compareKeys: Comparison['selectedKeys'],
  ) {
    this.evaluation = new Evaluation(fixes);
  }

  /**
   * For example, GPS layers switched on during trackplay stay on when it ends, whatever they were
   * before.
   */
  onLayerToggled(layer: Layer, isOn: boolean): void {
    this.preTrackplayState?.layers.delete(layer);
    this.show(layer, isOn);
  }

  onCompareSelectionChanged(keys: readonly string[]): void {
    this.compareKeys.set(keys);
    if (keys.length > 0) this.evaluation.end();
  }

  onEvalToggled(isOn: boolean): void {
    this.changeEvaluation(() => (isOn ? this.evaluation.skipEveryOther() : this.evaluation.end()));
  }

  togglePositionSkip(time: string): void {
    this.changeEvaluation(() => this.evaluation.toggle(time));
  }

  /** While playing, this only moves the playhead. */
  startTrackplayAt(time: number, span: TimeSpan): void {
    // In an empty span the first frame would already end the playing.
    if (span.start >= span.end) return;
    // Only the first start stores the state. A later one would store trackplay's own layers and
    // lose the user's.
    if (!this.preTrackplayState) {
      const layers = new Map<Layer, boolean>([
        ['path', this.deadReckoningPathActive()],
        ['speedHeatmap', this.speedHeatmapActive()],
        ['gps', this.mapService.areGpsLayersShown],
      ]);
      this.preTrackplayState = { layers, skipped: this.evaluation.skipped() };
      this.evaluation.end();
      for (const layer of layers.keys()) this.show(layer, layer !== 'gps');
    }
    this.playhead.playFrom(time, span);
  }

  stopTrackplay(): void {
    if (!this.preTrackplayState) return;
    const { layers, skipped } = this.preTrackplayState;
    this.preTrackplayState = undefined;
    this.playhead.stop();
    // Animals chosen during trackplay keep evaluation off, because the two exclude each other.
    // Otherwise the left-out fixes come back, or undefined if evaluation was off.
    if (this.compareKeys().length === 0) this.evaluation.skipped.set(skipped);
    for (const [layer, isOn] of layers) this.show(layer, isOn);
  }

  /** Red drift lines stand out only against one plain path. */
  private changeEvaluation(change: () => void): void {
    // A change made now would be overwritten when trackplay ends.
    if (this.preTrackplayState) return;
    const wasActive = this.evaluation.isActive();
    change();
    // Only switching evaluation on clears the rest. Later changes to the left-out fixes leave a
    // heatmap alone that the user has shown again.
    if (wasActive || !this.evaluation.isActive()) return;
    this.compareKeys.set([]);
    this.speedHeatmapActive.set(false);
  }

  private show(layer: Layer, isOn: boolean): void {
    if (layer === 'path') this.deadReckoningPathActive.set(isOn);
    else if (layer === 'speedHeatmap') this.speedHeatmapActive.set(isOn);
    else if (isOn !== this.mapService.areGpsLayersShown) this.mapService.toggleGpsLayers(isOn);
  }
}
