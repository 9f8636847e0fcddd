import { Injectable } from '@angular/core';
import { DateTime } from 'luxon';

/** Hands a download-time window from one page to the filters of another, once. */
@Injectable({ providedIn: 'root' })
export class DownloadTsService {
  private handOver?: { pageName: string; hours: number };

  set(pageName: string, hours: number): void {
    this.handOver = { pageName, hours };
  }

  get(pageName: string): number | undefined {
    if (this.handOver?.pageName !== pageName) return undefined;
    const { hours } = this.handOver;
    this.handOver = undefined;
    return hours;
  }

  /** From that many hours ago to the coming local midnight. */
  getDateRange(hours: number): { afterDTS: string; beforeDTS: string } {
    const now = DateTime.utc();
    return {
      afterDTS: now.minus({ hours }).toISO(),
      beforeDTS: now.toLocal().plus({ days: 1 }).startOf('day').toUTC().toISO(),
    };
  }
}
