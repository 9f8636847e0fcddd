/*
 * Runs the playback as a small state machine around the clock, the two slider handles and the
 * button. New inputs build one picture per track, set the range and rewind to a preview. While
 * playing, each animation frame advances the clock, moves the handles to it, redraws the pictures
 * and lets the camera follow. A pause keeps the clock; a slider move, a rewind or the end drops
 * it, and the next play makes a new one from the high handle.
 */
import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import * as L from 'leaflet';
import type { MapPositionsList, SpeciesMap } from '../library/items/map-positions-list';
import { MapService } from '../library/map.service';
import { PlaybackCamera } from './playback-camera';
import { PlaybackClock } from './playback-clock';
import {
  limitSpeedIndex,
  NEVER_FADE,
  NO_TRACK,
  type PlaybackConfig,
  readPlaybackConfig,
  storePlaybackConfig,
  TIME_SETTINGS,
} from './playback-settings';
import { type PlaybackTrack, prepareTracks } from './playback-track';
import { calculateStepSize } from './slider-step';
import { motionPane, TrackPicture } from './track-picture';

/** The states of the play button, as the icons that it shows. */
export const PLAY = 'play_arrow';
export const PAUSE = 'pause';
export const REPLAY = 'refresh';

const fallbackIcon = './assets/img/ship.png';
const sliderDelay = 50;
const margins = { allTracks: 50, range: 150 };
/** A window that was hidden gets no frames; the playback goes on from where it was seen last. */
const longestFrame = 1000;

/** Replays tracks on the current map. Each playback bar has its own. */
@Injectable()
export class TrackplayService {
  private readonly mapService = inject(MapService);

  readonly config = signal(readPlaybackConfig());
  /**
   * The index is limited both when it is read from storage and when it is stepped, so it meets an
   * entry of the list.
   */
  readonly speed = computed(() => TIME_SETTINGS[this.config().speedIndex]);
  readonly startBtn = signal<typeof PLAY | typeof PAUSE | typeof REPLAY>(PLAY);
  /** The slider's scale; none while there is nothing to play. */
  readonly range = signal<{ floor: number; ceil: number; step: number } | undefined>(undefined);
  /** The low handle: where the visible part of the tracks begins. */
  readonly minValue = signal(0);
  /** The high handle: the clock. */
  readonly maxValue = signal(0);

  private readonly motionLayerGroup = L.layerGroup();
  private tracks: PlaybackTrack[] = [];
  private pictures: TrackPicture[] = [];
  private camera?: PlaybackCamera;
  /** Exists while playing and while paused. */
  private clock?: PlaybackClock;
  /**
   * Stays true after the first press of play, for later inputs too. Until then even NO_TRACK shows
   * the lines as a preview.
   */
  private hasPlayed = false;
  private frame?: number;
  private sliderTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.stop();
      this.motionLayerGroup.remove();
      // The pane stays in the map when the bar is gone, so it is lowered from 599 to below
      // Leaflet's overlay pane at 400.
      const pane = this.mapService.map?.getPane(motionPane);
      if (pane) pane.style.zIndex = '300';
    });
  }

  /** Starts over, stopped, with a preview of the whole tracks. */
  onInputsChanged(lists: readonly MapPositionsList[], speciesMap?: SpeciesMap): void {
    const { map } = this.mapService;
    this.tracks = prepareTracks(lists);
    this.pictures = this.tracks.map((track) => new TrackPicture(track, this.iconOf(track, speciesMap)));
    // Also takes the group off the map it was on, which need not be the current one.
    this.motionLayerGroup.clearLayers().remove();
    for (const picture of this.pictures) this.motionLayerGroup.addLayer(picture);
    this.camera = map && new PlaybackCamera(map, this.mapService.covers);
    if (map) {
      const pane = map.getPane(motionPane) ?? map.createPane(motionPane);
      // Just below the icons. Clicks go to what lies beneath, also when the canvas has been left empty.
      Object.assign(pane.style, { zIndex: '599', pointerEvents: 'none' });
      this.motionLayerGroup.addTo(map);
    }
    // Without tracks these are Infinity and -Infinity, which is why the number of tracks decides
    // whether there is a range.
    const floor = Math.min(...this.tracks.map(({ startTime }) => startTime));
    const ceil = Math.max(...this.tracks.map(({ endTime }) => endTime));
    this.range.set(this.tracks.length > 0 ? { floor, ceil, step: calculateStepSize(ceil, floor) } : undefined);
    this.rewind();
  }

  togglePlayPause(): void {
    const range = this.range();
    if (!range) return;
    this.hasPlayed = true;
    if (this.startBtn() === PAUSE) {
      // The clock is kept, so the next press goes on from the same moment.
      this.stop();
      return;
    }
    // The new clock starts from the high handle, so the handles must be back at the floor before
    // it is made.
    if (this.startBtn() === REPLAY) this.setHandles(range.floor, range.floor);
    if (!this.clock) {
      this.clock = new PlaybackClock(this.tracks, this.maxValue(), range.ceil);
      // The window follows the clock from here on, wherever the low handle was left.
      if (this.config().fadeOutOption !== NO_TRACK) this.minValue.set(range.floor);
    }
    this.play(this.clock);
  }

  fastForward(): void {
    this.changeConfig({ speedIndex: limitSpeedIndex(this.config().speedIndex + 1) });
    console.debug(`Fast forward: speed set to ${this.speed().label}`);
  }

  slowForward(): void {
    this.changeConfig({ speedIndex: limitSpeedIndex(this.config().speedIndex - 1) });
    console.debug(`Slow forward: speed set to ${this.speed().label}`);
  }

  fadeOutRangeChange(fadeOutOption: number): void {
    this.changeConfig({ fadeOutOption });
    this.rewind();
  }

  toggleAutoFocus(): void {
    this.changeConfig({ autoFocus: !this.config().autoFocus });
  }

  updateAutoFocus(autoFocus: boolean): void {
    if (autoFocus !== this.config().autoFocus) this.changeConfig({ autoFocus });
  }

  /** The clock stops at once, so that it does not pull the handle from under the pointer. */
  onSliderChange({ value, highValue = value }: { value: number; highValue?: number }): void {
    this.stop();
    this.clock = undefined;
    this.setHandles(value, highValue);
    // stop() has cleared the timer of the previous move, so a quick drag is drawn once the handles
    // have rested for 50 ms.
    this.sliderTimer = setTimeout(() => this.highlightTrackRange(value, highValue, true), sliderDelay);
  }

  private rewind(): void {
    this.stop();
    this.clock = undefined;
    const range = this.range();
    if (!range) return;
    this.setHandles(range.floor, range.floor);
    // Both handles stand at the floor, yet the whole range is drawn, without icons, as the
    // preview.
    this.highlightTrackRange(range.floor, range.ceil, false);
  }

  private highlightTrackRange(from: number, to: number, icon: boolean): void {
    const { fadeOutOption, autoFocus } = this.config();
    const line = fadeOutOption !== NO_TRACK || !this.hasPlayed;
    const tracks = this.pictures.map((picture) => picture.showRange(from, to, { line, icon }));
    if (autoFocus) this.camera?.fit(tracks, margins.range);
  }

  private play(clock: PlaybackClock): void {
    // Cancels a drawing still due from the slider, which would otherwise replace a played frame.
    // It also sets the button to PLAY, so PAUSE has to come after it.
    this.stop();
    this.startBtn.set(PAUSE);
    // A clock that is already over ends with its first frame, so the view does not move for it.
    if (this.config().autoFocus && !clock.isOver) {
      const tracks = this.tracks.map(({ positions }) => positions.map(({ latlng }) => latlng));
      this.camera?.fit(tracks, margins.allTracks);
    }
    let previous: number | undefined;
    const onFrame = (now: number) => {
      // The first frame has no predecessor and counts as 0 ms. The speed is read anew on each
      // frame, so a change takes effect while playing.
      clock.advance(Math.min(now - (previous ?? now), longestFrame), this.speed().value);
      previous = now;
      this.showMoment(clock);
      // Must follow showMoment, which takes the icon off a track that has ended; donePlaying puts
      // the icons on the last positions.
      if (clock.isOver) this.donePlaying();
      else this.frame = requestAnimationFrame(onFrame);
    };
    this.frame = requestAnimationFrame(onFrame);
  }

  private showMoment(clock: PlaybackClock): void {
    const { fadeOutOption, autoFocus } = this.config();
    // Comes first because the low handle is read below as the start of the visible lines.
    this.setHandles(this.windowStart(clock.time), clock.time);
    const visibleFrom = fadeOutOption === NO_TRACK ? undefined : this.minValue();
    const moving = this.pictures.flatMap(
      (picture) => picture.showPlayed(clock.timeOf(picture.track), visibleFrom) ?? [],
    );
    if (autoFocus) this.camera?.follow(moving, this.speed().value);
  }

  private windowStart(time: number): number {
    const span = this.config().fadeOutOption;
    const range = this.range();
    // Until the clock is further from the floor than the fade-out time, the low handle stays where
    // it is.
    if (!range || span === NO_TRACK || span === NEVER_FADE || time - range.floor <= span) return this.minValue();
    // The edge moves in whole steps counted from 1970: a range of 8 days has steps of 864,000 ms,
    // so it jumps once in 14.4 minutes of data. Rounding can shift it by half a step either way,
    // hence the limits to the floor and the clock.
    const start = Math.round((time - span) / range.step) * range.step;
    return Math.min(time, Math.max(range.floor, start));
  }

  private donePlaying(): void {
    this.clock = undefined;
    this.startBtn.set(REPLAY);
    for (const picture of this.pictures) picture.showIcon(picture.track.positions.at(-1)?.latlng);
  }

  private stop(): void {
    if (this.frame !== undefined) cancelAnimationFrame(this.frame);
    clearTimeout(this.sliderTimer);
    this.startBtn.set(PLAY);
  }

  private setHandles(low: number, high: number): void {
    this.minValue.set(low);
    this.maxValue.set(high);
  }

  private iconOf({ id, color }: PlaybackTrack, speciesMap: SpeciesMap | undefined): L.Icon {
    const svg = speciesMap?.get(id)?.icon;
    return svg
      ? this.mapService.mapMarkerService.createColoredSvgIcon(svg, color)
      : L.icon({ iconUrl: fallbackIcon, iconSize: [28, 28] });
  }

  /**
   * Writes the whole config, including the foreign fields that readPlaybackConfig carried along.
   */
  private changeConfig(changes: Partial<PlaybackConfig>): void {
    this.config.update((config) => ({ ...config, ...changes }));
    storePlaybackConfig(this.config());
  }
}
