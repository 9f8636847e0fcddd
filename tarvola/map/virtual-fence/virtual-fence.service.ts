import { computed, inject, Injectable, signal, untracked } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import * as L from 'leaflet';
import { findFenceFault, isCorner } from '#common/fence-fault';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { MapCoversService } from '../library/covers/map-covers.service';
import { boundsAround, continuousPositions } from '../library/items/date-line';
import { placeControls } from '../library/map-options';
import { MapService } from '../library/map.service';
import { DrawingManagerService } from '../shared/drawing-manager.service';
import { type DrawingTool, startDrawing } from '../shared/drawing-tool';
import { checkConditions, checkConditionsNewPolygon, getFenceRules } from './fence-checks';
import { getInsideOutsidePoint, isPointValid } from './fence-geometry';
import { FenceLayers } from './fence-layers';
import { distinctPoints, type FenceArea, fenceKey, type FencePolygon, isSameFenceList } from './fence-polygon';
import { dataAsPolygonStructure, type FenceRules, prepareVirtualFenceRules, toLatLng } from './fence-rules';
import { readKml } from './kml-fences';

export interface FenceEditRequest extends L.LatLngLiteral {
  currentPointType: boolean;
}

export interface FencePointChange extends L.LatLngLiteral {
  /** True selects the inside. */
  event: { value: boolean };
}

const refusalOf = (name: string | undefined) => `${name || 'Fence'} creation not possible.`;

/** The fences that are being prepared for a device, and their drawing and editing on a map. Fences are named by their inside points. */
@Injectable({ providedIn: 'root' })
export class VirtualFenceService {
  private readonly drawingManager = inject(DrawingManagerService);
  private readonly snackbar = inject(SnackbarService);
  private readonly covers = inject(MapCoversService);
  private readonly layers = new FenceLayers(inject(MapService).layers.polygons, this.covers);

  readonly allPolygons = signal<FencePolygon[]>([]);
  /** The fences as they were loaded. */
  readonly initialPolygons = signal<FencePolygon[]>([]);
  /** The device is to lose all its fences. */
  readonly isEmptyVirtualFence = signal(false);
  /** Set by hosts that offer to remove all fences. */
  readonly hasEmptyVirtualFence = signal(false);
  /** Set by hosts for their own controls. */
  readonly readonly = signal(false);
  readonly drawHandler = signal<DrawingTool | undefined>(undefined);
  readonly currentlyEditingFenceId = signal<string | undefined>(undefined);
  /** Whether the edited fence is to mean its inside, once it is saved. */
  readonly currentPointTypeEditMode = signal(true);

  readonly isEditMode = computed(() => this.currentlyEditingFenceId() !== undefined);
  /** Why the fences may not be sent yet: what the map shows of an open drawing or edit is not among them. */
  readonly objection = computed(() => {
    if (this.drawHandler()) return 'Virtual Fence Map: finish or cancel the new fence first';
    return this.isEditMode() ? 'Virtual Fence Map: save the edited fence first' : undefined;
  });
  readonly constructionRules = computed(() => prepareVirtualFenceRules(this.allPolygons()));
  readonly isVirtualFenceChanged = computed(
    () => this.isEmptyVirtualFence() || !isSameFenceList(this.allPolygons(), this.initialPolygons()),
  );
  readonly isVirtualFenceChanged$ = toObservable(this.isVirtualFenceChanged);
  readonly isVirtualFenceFilled = computed(
    () => this.isEmptyVirtualFence() || (this.allPolygons().length > 0 && this.isVirtualFenceChanged()),
  );

  readonly dataAsPolygonStructure = dataAsPolygonStructure;
  readonly prepareVirtualFenceRules = prepareVirtualFenceRules;

  private map?: L.Map;

  setMap(map: L.Map): void {
    this.destroyMap();
    this.map = map;
    placeControls(map, false);
    this.displayFetchedPolygons(this.allPolygons());
  }

  /** Takes any open drawing as it stands, and forgets the map; given a map, only if the fences are on that one. */
  destroyMap(map = this.map): void {
    if (map !== this.map) return;
    this.keepOpenDrawing();
    this.layers.clear();
    this.layers.hide();
    this.map = undefined;
  }

  /** With `asChange` the baseline stays, so that the fences count as a change, and so does an empty list. Draws nothing. */
  initialize(rules: FenceRules | null | undefined, asChange = false): void {
    if (asChange) this.isEmptyVirtualFence.set(rules?.length === 0);
    this.take(dataAsPolygonStructure([{ virtualFenceConstructionRules: rules }]), !asChange);
  }

  /**
   * Takes the fences that the device holds now. What has been changed stays, where it differs from them. Several devices
   * that differ give no fences, although they hold some that can be removed.
   */
  follow(rules: FenceRules | null | undefined, doDevicesDiffer: boolean): void {
    const wasChanged = this.isVirtualFenceChanged();
    this.initialPolygons.set(dataAsPolygonStructure([{ virtualFenceConstructionRules: rules }]));
    if (!doDevicesDiffer && this.initialPolygons().length === 0) this.isEmptyVirtualFence.set(false);
    if (!wasChanged && this.isVirtualFenceChanged()) this.resetToDefaultVirtualFence();
  }

  /** The device holds these fences now. What the map shows stays, as a change where it differs. */
  markStored(rules: readonly VirtualFenceConstructionRuleDto[]): void {
    const isShown = JSON.stringify(this.constructionRules()) === JSON.stringify(rules);
    this.initialPolygons.set(
      isShown
        ? structuredClone(this.allPolygons())
        : dataAsPolygonStructure([{ virtualFenceConstructionRules: rules }]),
    );
    if (isShown) this.isEmptyVirtualFence.set(false);
  }

  updateAndShowPolygons(fences: FencePolygon[], asBaseline = false): void {
    this.take(fences, asBaseline);
    this.displayFetchedPolygons(fences, false);
  }

  displayFetchedPolygons(fences: readonly FencePolygon[], shouldFit = true): void {
    if (!this.map) return;
    for (const fence of fences) this.layers.draw(fence);
    this.layers.show(this.map, shouldFit);
  }

  /** Clears the map, not the list. */
  clearAllPolygons(): void {
    this.resetPolygonHandlers();
    this.layers.clear();
  }

  onSetEmptyVirtualFence(): void {
    this.resetVirtualFence();
    this.isEmptyVirtualFence.set(true);
  }

  resetVirtualFence(): void {
    this.clearAllPolygons();
    this.allPolygons.set([]);
    this.isEmptyVirtualFence.set(false);
  }

  resetToDefaultVirtualFence(): void {
    const fences = structuredClone(untracked(this.initialPolygons));
    this.resetVirtualFence();
    this.allPolygons.set(fences);
    this.displayFetchedPolygons(fences);
  }

  createNewPolygon(): void {
    if (!this.map) return;
    this.resetPolygonHandlers();
    // The name of the last fence would take the clicks on it.
    this.map.closePopup();
    this.drawingManager.setActiveDrawingMode('virtual-fence');
    const tool = startDrawing(this.map, {
      shape: 'Polygon',
      style: { fillOpacity: 0 },
      startTooltip: 'drawing a shape',
      created: (points) => this.addFence(distinctPoints(points), 'invalid fence.'),
      stopped: () => this.resetPolygonHandlers(),
    });
    this.drawHandler.set(tool);
  }

  cancelNewPolygonCreation(): void {
    this.resetPolygonHandlers();
  }

  startEditingPolygon({ currentPointType, ...point }: FenceEditRequest): void {
    this.keepOpenDrawing();
    this.drawingManager.setActiveDrawingMode('virtual-fence');
    this.currentPointTypeEditMode.set(currentPointType);
    this.currentlyEditingFenceId.set(fenceKey(point));
    this.layers.get(fenceKey(point))?.startEditing();
  }

  /** Only the picture changes; the list does when the edit is saved. */
  virtualFencePointChanged({ event, ...point }: FencePointChange): void {
    this.currentPointTypeEditMode.set(event.value);
    const shape = this.layers.get(fenceKey(point));
    if (!shape) return;
    const area = getInsideOutsidePoint(event.value, shape.ring());
    if (isPointValid(area) && this.passesChecks(area, fenceKey(point))) shape.showArea(event.value);
  }

  /** A refused edit stays open. */
  saveEditedPolygon(point: L.LatLngLiteral): void {
    const key = fenceKey(point);
    const shape = this.layers.get(key);
    const fence = this.fenceOf(key);
    if (!shape || !fence) return;
    const drawn = { ...fence, isPointInside: this.currentPointTypeEditMode(), fencePoints: shape.ring() };
    const area = getInsideOutsidePoint(drawn.isPointInside, drawn.fencePoints, this.fencesBut(key));
    if (isSameFenceList([drawn], [fence])) {
      // A device can hold another inside point than would be found here.
      this.resetPolygonHandlers();
    } else if (!isPointValid(area)) {
      alert('Something went wrong. Please try again.');
    } else if (this.passesChecks(area, key)) {
      const edited = { ...fence, ...area };
      this.allPolygons.update((fences) => fences.map((other) => (other === fence ? edited : other)));
      this.layers.erase(key);
      this.layers.draw(edited);
      this.resetPolygonHandlers();
    }
    this.drawingManager.setActiveDrawingMode(undefined);
  }

  deletePolygon(point: L.LatLngLiteral): void {
    this.layers.erase(fenceKey(point));
    this.allPolygons.set(this.fencesBut(fenceKey(point)));
    if (this.allPolygons().length > 0) return;
    this.layers.clear();
    // Only the fences that a device holds are removed there: one that was just drawn leaves nothing behind.
    this.isEmptyVirtualFence.set(this.initialPolygons().length > 0);
  }

  setFocusOnPolygon(point: L.LatLngLiteral): void {
    const shape = this.layers.get(fenceKey(point));
    if (shape && this.map) this.layers.focus(this.map, shape.ring());
    else this.snackbar.error('Polygon with specified LatLng not found.');
  }

  /** Takes the change event of a file input. Each polygon is checked against the fences before it. */
  async onVirtualFenceFileSelected({ target }: Event): Promise<void> {
    const chooser = target instanceof HTMLInputElement ? target : undefined;
    const file = chooser?.files?.[0];
    // Lets the same file be chosen again.
    if (chooser) chooser.value = '';
    if (!file?.name.toLowerCase().endsWith('.kml')) {
      alert('Please select a valid .kml file.');
      return;
    }
    const fences = this.allPolygons();
    const { candidates, refused, scenery } = readKml(await file.text());
    // Whoever loads or changes the fences replaces their list: they may be those of another device by now.
    if (this.allPolygons() !== fences || this.objection()) {
      this.snackbar.info(`${file.name} was not loaded: the fences have changed meanwhile.`);
      return;
    }
    for (const name of refused) this.snackbar.error(refusalOf(name));
    const accepted = candidates.flatMap(({ name, ring }) => {
      const refusal = refusalOf(name);
      if (ring.every(isCorner)) {
        // KML has no longitudes beyond 180 degrees, where an outline across the date line goes on.
        return this.addFence(distinctPoints(continuousPositions(ring).map(toLatLng)), refusal, name) ?? [];
      }
      this.snackbar.error(refusal);
      return [];
    });
    // Without a new fence there would be nothing to undo, and so no way to be rid of the scenery.
    if (accepted.length === 0) return;
    this.layers.drawScenery(scenery);
    const parts = [...accepted.map(({ fencePoints }) => L.latLngBounds(fencePoints)), scenery.getBounds()];
    if (this.map) this.covers.fit(this.map, boundsAround(parts.filter((part) => part.isValid())), L.point(20, 20));
  }

  /** Takes a drawing or an edit as it stands, because whoever turns to something else has not given it up. */
  keepOpenDrawing(): void {
    const edited = this.fenceOf(this.currentlyEditingFenceId());
    if (edited) this.saveEditedPolygon(edited.insidePoint);
    const corners = distinctPoints(this.drawHandler()?.corners() ?? []);
    if (corners.length > 2) this.addFence(corners, 'invalid fence.');
    this.resetPolygonHandlers();
  }

  /** Ends a drawing or an edit; corners that were moved but not saved go back. */
  resetPolygonHandlers(): void {
    untracked(() => {
      this.drawHandler()?.disable();
      this.drawHandler.set(undefined);
      const edited = this.fenceOf(this.currentlyEditingFenceId());
      if (edited) this.layers.draw(edited);
      this.currentlyEditingFenceId.set(undefined);
      if (this.drawingManager.activeDrawingMode() === 'virtual-fence')
        this.drawingManager.setActiveDrawingMode(undefined);
    });
  }

  private take(fences: FencePolygon[], asBaseline: boolean): void {
    this.allPolygons.set(fences);
    if (asBaseline) this.initialPolygons.set(structuredClone(fences));
  }

  private addFence(ring: L.LatLngLiteral[], refusal: string, name?: string): FencePolygon | undefined {
    this.resetPolygonHandlers();
    const area = this.areaOfNewFence(ring, refusal);
    if (!area) {
      this.layers.drawRejected(ring);
      return undefined;
    }
    const fence = { name: name ?? `Fence ${this.allPolygons().length + 1}`, ...area };
    this.allPolygons.update((fences) => [...fences, fence]);
    this.isEmptyVirtualFence.set(false);
    this.layers.draw(fence).introduce();
    return fence;
  }

  /** A fence around another one becomes the outside-area fence. Tells the user when there is no area to be had. */
  private areaOfNewFence(ring: L.LatLngLiteral[], refusal: string): FenceArea | undefined {
    const relation = getFenceRules(ring, this.allPolygons());
    if (!checkConditionsNewPolygon(relation)) {
      this.snackbar.error(refusal);
      return undefined;
    }
    if (relation.enclosed) this.snackbar.error('only outside area can be selected');
    const area = getInsideOutsidePoint(!relation.enclosed, ring, this.allPolygons());
    return this.passesChecks(area) ? area : undefined;
  }

  private passesChecks(area: FenceArea, editedKey?: string): boolean {
    const others = this.fencesBut(editedKey);
    const relation = getFenceRules(area.fencePoints, others);
    const objection =
      checkConditions(relation, area.isPointInside, editedKey !== undefined) ??
      findFenceFault(prepareVirtualFenceRules([...others, area]));
    if (objection) this.snackbar.error(objection);
    return !objection;
  }

  private fenceOf(key: string | undefined): FencePolygon | undefined {
    return this.allPolygons().find((fence) => fenceKey(fence.insidePoint) === key);
  }

  private fencesBut(key: string | undefined): FencePolygon[] {
    return this.allPolygons().filter((fence) => fenceKey(fence.insidePoint) !== key);
  }
}
