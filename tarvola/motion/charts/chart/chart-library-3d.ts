/*
 * Registers the 3-D chart types and their grid with ECharts, then passes on the init of the common
 * chart library.
 */
import { use } from 'echarts/core';
import { Line3DChart, Scatter3DChart, SurfaceChart } from 'echarts-gl/charts';
import { Grid3DComponent } from 'echarts-gl/components';
import postEffects from 'echarts-gl/lib/effect/composite.js';
import { dropSizeExpressions } from './drop-size-expressions';

// Changes the library's own object, so it must run before the first 3-D view is made.
dropSizeExpressions(postEffects);
use([Line3DChart, Scatter3DChart, SurfaceChart, Grid3DComponent]);

export { init } from './chart-library';
