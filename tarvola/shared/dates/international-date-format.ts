import type { MatDateFormats } from '@angular/material/core';

/** The date pickers' formats, in Luxon's tokens. */
export const internationalDateFormats: MatDateFormats = {
  parse: { dateInput: 'yyyy-MM-dd', timeInput: 'HH:mm' },
  display: {
    dateInput: 'yyyy-MM-dd',
    monthYearLabel: 'yyyy MMM',
    dateA11yLabel: 'yyyy-MM-dd',
    monthYearA11yLabel: 'yyyy MMM',
    timeInput: 'HH:mm',
    timeOptionLabel: 'HH:mm',
  },
};
