import type { Provider } from '@angular/core';
import { MAT_DATE_FORMATS, type MatDateFormats } from '@angular/material/core';
import { internationalDateFormats } from '#web/shared/dates/international-date-format';

const formats: MatDateFormats = {
  ...internationalDateFormats,
  display: {
    ...internationalDateFormats.display,
    monthYearLabel: 'MMM yyyy',
    dateA11yLabel: 'DDD',
    monthYearA11yLabel: 'MMMM yyyy',
  },
};

/** A filter's calendar names the month before the year, and spells dates out for screen readers. */
export const filterDateFormats: Provider = { provide: MAT_DATE_FORMATS, useValue: formats };
