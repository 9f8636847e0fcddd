// The package brings no types.
type EChartsExtension = Exclude<Parameters<typeof import('echarts/core').use>[0], unknown[]>;

/**
 * The constants get the type of a single extension as use accepts it, with the array form
 * excluded.
 */
declare module 'echarts-gl/charts' {
  export const Line3DChart: EChartsExtension;
  export const Scatter3DChart: EChartsExtension;
  export const SurfaceChart: EChartsExtension;
}

declare module 'echarts-gl/components' {
  export const Grid3DComponent: EChartsExtension;
}

/**
 * A plain object type is enough for dropSizeExpressions.
 */
declare module 'echarts-gl/lib/effect/composite.js' {
  const description: object;
  export default description;
}
