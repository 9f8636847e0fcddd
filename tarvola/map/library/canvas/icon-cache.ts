/*
 * Turns icon addresses into canvases of a fixed size and keeps them for painting. `load` has to
 * settle before `get` can find an image, because `get` neither waits nor loads. Both maps share
 * one key, made of size and address, so each size of an icon is an entry of its own.
 */
import type { IconSize } from '../icons/icon-sizes';

export interface IconRequest {
  type: 'lightCondition' | 'mortality' | 'speciesIcon';
  address: string;
  size: IconSize;
}

const keyOf = ({ address, size }: IconRequest) => `${size.join('x')} ${address}`;

/** Icons as pixels: drawing a vector image would render it anew each time. */
export class IconCache {
  private readonly images = new Map<string, HTMLCanvasElement>();
  private readonly loads = new Map<string, Promise<void>>();

  /** Settles when every icon is loaded or has failed. A failed one is tried again by the next call. */
  async load(requests: readonly IconRequest[]): Promise<void> {
    // One broken icon must not hold up the others, so this never rejects and just logs the first
    // failure.
    const results = await Promise.allSettled(requests.map((request) => this.loadOne(request)));
    const failure = results.find((result) => result.status === 'rejected');
    if (failure) console.error('Failed to load one or more icons:', failure.reason);
  }

  get(request: IconRequest): HTMLCanvasElement | undefined {
    const key = keyOf(request);
    const image = this.images.get(key);
    if (!image) console.warn(`Icon not found in cache for type '${request.type}'. Cache key:`, key);
    return image;
  }

  private loadOne(request: IconRequest): Promise<void> {
    const key = keyOf(request);
    const load =
      this.loads.get(key) ??
      rasterise(request).then(
        (image) => void this.images.set(key, image),
        (error: unknown) => {
          // Without this the rejected promise would stay, and later calls would fail without
          // trying.
          this.loads.delete(key);
          throw error;
        },
      );
    // Stored while still pending, so equal requests in one list share a single load.
    this.loads.set(key, load);
    return load;
  }
}

async function rasterise({ address, size: [width, height] }: IconRequest): Promise<HTMLCanvasElement> {
  const image = new Image(width, height);
  image.src = address;
  // Drawing before the image is decoded could leave the canvas empty; a broken image rejects here.
  await image.decode();
  const canvas = document.createElement('canvas');
  // Canvas sizes are whole numbers: an icon of 5.2 pixels gets 6, so its edge is not cut off.
  canvas.width = Math.ceil(width);
  canvas.height = Math.ceil(height);
  canvas.getContext('2d')?.drawImage(image, 0, 0, width, height);
  return canvas;
}
