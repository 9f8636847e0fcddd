/** One request that the hidden fetch window sends through its own network stack. */
export interface FetchEndpointRequest {
  url: string;
  init: { method: string; headers: Record<string, string>; body?: string };
  responseType: 'json' | 'text' | 'stream';
  /** Sent as a multipart form; `content` is Base64. */
  files?: { filename: string; contentType: string; content: string }[];
  /** Reads a failed answer's body as text instead of JSON. */
  errorText: boolean;
  /** Gives the request a connection of its own: when a used one breaks, browsers silently send the request again. */
  singleUse?: boolean;
}

/** The answer, with the one body form that the window read or the failure to read it. */
export interface FetchEndpointResult {
  ok: boolean;
  status: number;
  statusText: string;
  jsonBody?: unknown;
  jsonError?: unknown;
  textBody?: string;
  textError?: unknown;
  bufferBody?: Uint8Array;
  bufferError?: unknown;
}
