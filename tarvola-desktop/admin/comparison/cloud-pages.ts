import type { AnyEventDto } from '#common/records/events/any-event';

export interface CloudQuery {
  deviceIds: number[];
  page: number;
  count: number;
  showInvalidPositions?: boolean;
}

/** Performs one cloud request. It is the caller's, so that a comparison holds neither a token nor an address. */
export type RequestCloudData = (operation: string, body: CloudQuery) => Promise<AnyEventDto[] | null | undefined>;

export const CLOUD_PAGE_SIZE = 25_000;
const pagesAtOnce = 4;

/** The cloud's records of one collar. Each kind is downloaded once, however many files ask for it. */
export class CloudPages {
  private readonly downloads = new Map<string, Promise<AnyEventDto[]>>();

  constructor(
    private readonly collarId: number,
    private readonly request: RequestCloudData,
  ) {}

  fetchCloudData(operation: string, extra?: Partial<CloudQuery>): Promise<AnyEventDto[]> {
    const download = this.downloads.get(operation) ?? this.download(operation, extra);
    this.downloads.set(operation, download);
    return download;
  }

  private async download(operation: string, extra?: Partial<CloudQuery>): Promise<AnyEventDto[]> {
    const pages: AnyEventDto[][] = [];
    const requestPage = async (page: number) =>
      (await this.request(operation, { deviceIds: [this.collarId], page, count: CLOUD_PAGE_SIZE, ...extra })) ?? [];
    for (let length = 1; ; length = pagesAtOnce) {
      for (const page of await Promise.all(Array.from({ length }, (_, index) => requestPage(pages.length + index)))) {
        pages.push(page);
        if (page.length < CLOUD_PAGE_SIZE) return pages.flat();
      }
    }
  }
}
