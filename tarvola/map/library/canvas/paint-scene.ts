/*
 * Paints one frame of the map's items in layers, where what is painted later covers what came
 * before. `iconsOf` tells which icons `IconCache` must have loaded first, since painting is
 * synchronous and leaves out an icon that is not there. Loading and painting build their requests
 * with the same `lightIcon` and `iconMarks`, which keeps the cache keys equal. Positions are
 * scaled and shifted to whole pixels of the view on the way.
 */
import {
  lightConditionIconPaths,
  type ShownLightCondition,
  shownLightCondition,
  shownLightConditions,
} from '../icons/icon-images';
import type { MarkerIconSizes } from '../icons/icon-sizes';
import { isEndpoint, type RenderedMapItem, type UnifiedCanvasData } from '../items/rendered-map-item';
import type { IconCache, IconRequest } from './icon-cache';
import { paintTracks } from './paint-tracks';
import type { Scene, View } from './scene';

type Context = CanvasRenderingContext2D;

const dotRadius = 4;
const ringRadius = 6;
const ringWidth = 3;

function lightIcon(condition: ShownLightCondition, sizes: MarkerIconSizes): IconRequest {
  const address = lightConditionIconPaths[condition];
  return { type: 'lightCondition', address, size: sizes[`lightCondition_${condition}`] };
}

/** The mortality or species icons of an item, with the indexes at which they stand. */
function iconMarks(type: 'mortality' | 'speciesIcon', item: RenderedMapItem, sizes: MarkerIconSizes) {
  const { mortality, species } = item;
  const marks = type === 'mortality' ? mortality : species && { icon: species.icon, indexes: [species.index] };
  // Returning nothing here also keeps an icon that stands nowhere from being loaded.
  if (!marks?.indexes.length) return undefined;
  return { request: { type, address: marks.icon, size: sizes[type] }, indexes: marks.indexes };
}

/** What has to be in the cache before the items can be painted at these sizes. */
export function iconsOf(items: UnifiedCanvasData, sizes: MarkerIconSizes): IconRequest[] {
  // Does not look at the toggles, so switching a layer on needs no new icons. Items with the same
  // icon repeat a request, which the cache merges.
  return [
    ...shownLightConditions.map((condition) => lightIcon(condition, sizes)),
    ...items.flatMap((item) => iconMarks('mortality', item, sizes)?.request ?? []),
    ...items.flatMap((item) => iconMarks('speciesIcon', item, sizes)?.request ?? []),
  ];
}

/**
 * The order is from the bottom up: tracks, dots, light conditions, rings, mortality and species
 * icons. `findPoint` has its own order of types, so a change here does not change what a click
 * hits.
 */
export function paintScene(context: Context, scene: Scene, icons: IconCache): void {
  const { toggles, view } = scene;
  context.clearRect(0, 0, view.width, view.height);
  if (toggles.showTracks) paintTracks(context, scene);
  if (toggles.showMarkers) paintDots(context, scene);
  if (toggles.mapLightConditionToggle) paintLightConditions(context, scene, icons);
  paintEndpoints(context, scene);
  if (toggles.showMortality) paintIcons(context, scene, icons, 'mortality');
  if (toggles.mapSpeciesIconToggle) paintIcons(context, scene, icons, 'speciesIcon');
}

function paintDots(context: Context, { items, view }: Scene): void {
  const { scale, left, top, width, height } = view;
  // Zoomed out, most of an item's dots fall on a pixel that already has one. Each pixel notes the last item on it.
  const painted = new Uint16Array(width * height);
  items.forEach(({ x, y, dots, color }, itemIndex) => {
    // Starts at 1 because 0 means that no item has painted the pixel yet. Another item's stamp
    // does not stop a dot, so the later item's colour ends on top.
    const stamp = itemIndex + 1;
    context.fillStyle = color;
    // The range leaves out the positions that have a ring; `end` is not included.
    for (let index = dots.start; index < dots.end; index++) {
      const column = Math.round(x[index] * scale - left);
      const row = Math.round(y[index] * scale - top);
      // Without the check of the columns, a dot just right of the view would be noted at the start
      // of the next row.
      if (column < 0 || column >= width || row < 0 || row >= height || painted[row * width + column] === stamp)
        continue;
      painted[row * width + column] = stamp;
      context.beginPath();
      context.arc(column, row, dotRadius, 0, 2 * Math.PI);
      context.fill();
    }
  });
}

/** One icon for each cell of a grid; a cell whose position is an endpoint leaves the place to the ring. */
function paintLightConditions(context: Context, { items, view, sizes }: Scene, icons: IconCache): void {
  const { scale, left, top, width, height, zoom } = view;
  const cellSize = zoom < 8 ? 80 : zoom < 12 ? 40 : 15;
  // Cells are numbered row by row. At zoom 5 and a width of 800 there are 10 columns of 80 pixels,
  // so a point at 170, 90 falls in cell 1 × 10 + 2 = 12.
  const columns = Math.ceil(width / cellSize);
  const cells = new Map<number, { item: RenderedMapItem; index: number; condition: ShownLightCondition }>();
  for (const item of items) {
    for (let index = 0; index < item.x.length; index++) {
      const x = item.x[index] * scale - left;
      const y = item.y[index] * scale - top;
      if (x < 0 || x >= width || y < 0 || y >= height) continue;
      const condition = shownLightCondition(item.positions[index]);
      // A later position replaces an earlier one in its cell, so the last item wins and, within
      // it, the newest position. Positions without a shown condition take no cell.
      if (condition)
        cells.set(Math.floor(y / cellSize) * columns + Math.floor(x / cellSize), { item, index, condition });
    }
  }
  for (const { item, index, condition } of cells.values()) {
    // Tested only now, when the cells are settled: an endpoint that won its cell leaves it empty
    // instead of giving it to an earlier position.
    if (!isEndpoint(item, index)) drawIcon(context, icons.get(lightIcon(condition, sizes)), item, index, view);
  }
}

function paintEndpoints(context: Context, { items, view, toggles, endpointColors }: Scene): void {
  context.lineWidth = ringWidth;
  for (const item of items) {
    for (const { index, isNewest } of item.endpoints) {
      // The species icon takes the place of the ring.
      if (toggles.mapSpeciesIconToggle && item.species?.index === index) continue;
      context.strokeStyle = isNewest ? endpointColors.newest : endpointColors.oldest;
      // Without a new path, each stroke would paint the earlier rings again in the present colour.
      context.beginPath();
      const { x, y } = pixelOf(item, index, view);
      context.arc(x, y, ringRadius, 0, 2 * Math.PI);
      context.stroke();
    }
  }
}

function paintIcons(context: Context, scene: Scene, icons: IconCache, type: 'mortality' | 'speciesIcon'): void {
  for (const item of scene.items) {
    const marks = iconMarks(type, item, scene.sizes);
    if (!marks) continue;
    // Fetched once for each item, so a missing icon warns once and not for each index.
    const image = icons.get(marks.request);
    for (const index of marks.indexes) drawIcon(context, image, item, index, scene.view);
  }
}

function drawIcon(
  context: Context,
  image: HTMLCanvasElement | undefined,
  item: RenderedMapItem,
  index: number,
  view: View,
) {
  const { x, y } = pixelOf(item, index, view);
  // Centres the icon, with whole numbers so that its pixels are not blurred: a canvas of 65 × 70
  // starts 33 to the left and 35 above.
  if (image) context.drawImage(image, x - Math.round(image.width / 2), y - Math.round(image.height / 2));
}

function pixelOf({ x, y }: RenderedMapItem, index: number, { scale, left, top }: View) {
  return { x: Math.round(x[index] * scale - left), y: Math.round(y[index] * scale - top) };
}
