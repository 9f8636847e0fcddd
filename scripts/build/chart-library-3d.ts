import { build } from 'esbuild';
import { join } from 'node:path';
import { root } from './paths';

const entry = `
  export { Line3DChart, Scatter3DChart, SurfaceChart } from 'echarts-gl/charts';
  export { Grid3DComponent } from 'echarts-gl/components';
  export { default } from 'echarts-gl/lib/effect/composite.js';
`;

/**
 * echarts-gl imports files of ECharts without their extension, which the pages' bundler cannot resolve and has no
 * setting for. This writes a copy with complete imports; `tarvola/tsconfig.app.json` leads the pages to it.
 */
export async function buildChartLibrary3D(): Promise<void> {
  await build({
    stdin: { contents: entry, resolveDir: root },
    outfile: join(root, '.cache', 'vendor', 'echarts-gl.js'),
    bundle: true,
    format: 'esm',
    logLevel: 'error',
    plugins: [
      {
        name: 'complete-imports',
        setup: ({ onResolve }) =>
          onResolve({ filter: /^(echarts|zrender)\/lib\// }, ({ path }) => ({
            path: path.endsWith('.js') ? path : `${path}.js`,
            external: true,
          })),
      },
    ],
  });
}
