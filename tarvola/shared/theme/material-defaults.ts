/*
 * Gathers what Material and its CDK look up by injection token, so that no control has to repeat
 * these settings. The result is an environment provider, which Angular accepts for the application
 * or a route but not in a component's own providers.
 */
import { OVERLAY_DEFAULT_CONFIG, OverlayContainer } from '@angular/cdk/overlay';
import { type EnvironmentProviders, makeEnvironmentProviders } from '@angular/core';
import { DateAdapter, MAT_DATE_FORMATS, MAT_DATE_LOCALE } from '@angular/material/core';
import { MAT_FORM_FIELD_DEFAULT_OPTIONS } from '@angular/material/form-field';
import { MAT_TABS_CONFIG } from '@angular/material/tabs';
import { MAT_TOOLTIP_DEFAULT_OPTIONS } from '@angular/material/tooltip';
import { internationalDateFormats } from '../dates/international-date-format';
import { TwoDigitDayAdapter } from '../dates/two-digit-day-adapter';
import { NoTopLayerOverlayContainer } from '../dialog/no-top-layer-overlay-container';

/** How Material's controls look and behave everywhere. Date pickers hold Luxon dates in the computer's own zone. */
export function provideMaterialDefaults(): EnvironmentProviders {
  // The date formats are handed to the date adapter, so the two must understand the same notation
  // and change together. Likewise the overlay container and `usePopover: false` belong together:
  // with popovers on, overlays would go to the browser's top layer. Tooltips appear after 250 ms.
  return makeEnvironmentProviders([
    { provide: DateAdapter, useClass: TwoDigitDayAdapter },
    { provide: MAT_DATE_FORMATS, useValue: internationalDateFormats },
    { provide: MAT_DATE_LOCALE, useValue: 'en-US' },
    { provide: MAT_FORM_FIELD_DEFAULT_OPTIONS, useValue: { appearance: 'outline', subscriptSizing: 'dynamic' } },
    { provide: MAT_TABS_CONFIG, useValue: { animationDuration: '0ms', stretchTabs: false } },
    {
      provide: MAT_TOOLTIP_DEFAULT_OPTIONS,
      useValue: { showDelay: 250, hideDelay: 0, touchendHideDelay: 1500, disableTooltipInteractivity: true },
    },
    { provide: OverlayContainer, useClass: NoTopLayerOverlayContainer },
    { provide: OVERLAY_DEFAULT_CONFIG, useValue: { usePopover: false } },
  ]);
}
