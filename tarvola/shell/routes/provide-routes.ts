import { provideRouter, type Routes, withRouterConfig } from '@angular/router';

/** After a refused "Back", the history is as it was, so that the next one leads where the first would have led. */
export const provideRoutes = (routes: Routes) =>
  provideRouter(routes, withRouterConfig({ canceledNavigationResolution: 'computed' }));
