import { Injectable } from '@angular/core';
import type { EChartsType } from 'echarts/core';

/** Fetches the charting library with the first chart, and its 3-D part with the first 3-D chart. */
@Injectable({ providedIn: 'root' })
export class ChartLoaderService {
  async create(element: HTMLElement, is3D: boolean): Promise<EChartsType> {
    if (is3D && !supportsWebGl()) throw new Error('3-D charts need WebGL, which is not available on this computer.');
    const { init } = await (is3D ? import('./chart-library-3d') : import('./chart-library'));
    return init(element);
  }
}

function supportsWebGl(): boolean {
  const context = document.createElement('canvas').getContext('webgl');
  // A page may hold only a few contexts at a time.
  context?.getExtension('WEBGL_lose_context')?.loseContext();
  return context !== null;
}
