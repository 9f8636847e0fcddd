import type { HttpParameterCodec } from '@angular/common/http';

/** Encodes keys and values in full; the framework's own codec leaves `:`, `,`, `@` and `/` as they are. */
export class ApiParameterCodec implements HttpParameterCodec {
  readonly encodeKey = encodeURIComponent;
  readonly encodeValue = encodeURIComponent;
  readonly decodeKey = decodeURIComponent;
  readonly decodeValue = decodeURIComponent;
}
