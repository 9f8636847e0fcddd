/*
 * Works off a list of download entries. Each entry is fetched page by page, every page is stored
 * before the next one is requested, and the entry's markers are written last. The step remembers
 * the promise of each entry it has taken, so an entry with markers can wait for the entries that
 * fetch the other kinds. If one of those fails, the wait fails too, the marker stays unwritten,
 * and a later run asks for the same events again.
 */
import { setImmediate } from 'node:timers/promises';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { CollarDownloadEntity } from '#desktop/database/entities/downloads/collar-download.entity';
import { DeploymentDownloadEntity } from '#desktop/database/entities/downloads/deployment-download.entity';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';
import { TrapEventEntity } from '#desktop/database/entities/events/trap-event.entity';
import { EventHelp } from '#desktop/database/help/event.help';
import { LibService } from '#desktop/database/lib.service';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { SLICES_PER_COMMIT } from '#desktop/database/queries/insert-rows.query';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { slices } from '#desktop/database/queries/write/slices';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { TimeUtil } from '#desktop/support/time.util';
import { EventApi } from '../clients/event.api';
import type { DownloadEntry, Markers } from './download-entry';
import { downloadSettings } from './download-settings';
import { workOff } from './work-off';

/**
 * The page number is left out for page 0, as zero is falsy here.
 */
function logPage({ target, action }: DownloadEntry, request: EventRequestDto, rows: number, start: number): void {
  const kind = target.name.replace(/Entity$/, '');
  const ids = request.deviceIds ?? request.animalIds ?? [];
  const pagePart = request.page ? `page:${request.page} ` : '';
  const countPart = rows > 0 ? `count:${rows}` : 'empty';
  LogUtil.do(`${kind} ${action}(${ids.length}) ${pagePart}${countPart} in ${TimeUtil.logDurationString(start)}`);
}

/** Fetches and stores the events of a download list. An instance is one step, so steps never share their state. */
export class EventDownloadSync {
  /**
   * Keyed by the entry object itself. A copy of an entry would not be found, and nothing would be
   * waited for.
   */
  private readonly taken = new Map<DownloadEntry, Promise<void>>();
  private lastTurn: Promise<unknown> = Promise.resolve();
  private done = 0;
  private isPositionTextShown = false;

  private constructor(
    private total: number,
    private readonly cancellation?: AbortSignal,
  ) {}

  /** The list has its entries with markers in front: they are taken last, after all that they wait for. */
  @LogUtil.done
  static do(downloads: DownloadEntry[], cancellation?: AbortSignal): Promise<void> {
    const step = new EventDownloadSync(downloads.length, cancellation);
    return workOff(downloads, downloadSettings.maxDownloadRequests, (entry) => {
      const work = step.handle(entry);
      // Must be set as soon as the entry is taken: for an entry that is not in the map, `handle`
      // gets undefined, waits for nothing and stores its markers too early.
      step.taken.set(entry, work);
      return work;
    });
  }

  private async handle(entry: DownloadEntry): Promise<void> {
    if (entry.request) await this.fetchPages(entry, entry.request);
    if (entry.metas) {
      await Promise.all((entry.waitsFor ?? []).map((other) => this.taken.get(other)));
      await this.storeMarkers(entry.target, entry.metas);
    }
    this.advance();
  }

  /**
   * Ends at the first page that is not full. With a count of 100, 250 events come as 100, 100 and
   * 50; 200 events need a third, empty page to show the end. A count of 0 means a single request.
   */
  private async fetchPages(entry: DownloadEntry, request: EventRequestDto): Promise<void> {
    const count = downloadSettings.downloadSliceSize;
    for (let page = 0; ; page++) {
      const rows = await this.fetchPage(entry, { ...request, page, count });
      if (count === 0 || rows < count) return;
      // A full page means one more request than planned, so the total grows along with the
      // progress. A list of 3 entries in which one has two full pages ends at 5 of 5.
      this.total++;
      this.advance();
    }
  }

  private async fetchPage(entry: DownloadEntry, request: EventRequestDto): Promise<number> {
    this.cancellation?.throwIfAborted();
    const start = TimeUtil.now();
    const events = await EventApi[entry.action](EventHelp.toType(entry.target), request);
    if (request.count) logPage(entry, request, events.length, start);
    await this.inTurn(() => this.storeEvents(entry.target, events));
    return events.length;
  }

  /** SQLite writes on the shell's own thread, where pages stored side by side would only hold up other requests. */
  private inTurn(store: () => Promise<void>): Promise<void> {
    if (LibService.getSource().kind !== 'sqlite') return store();
    const turn = this.lastTurn.then(store);
    // The chain goes on from a promise that cannot fail, so one failed page does not reject the
    // pages queued behind it. The caller still gets the failure through `turn`.
    this.lastTurn = turn.catch(CatchUtil.ignore());
    return turn;
  }

  /** Converts a page slice by slice, so that its rows never exist all at once and the shell keeps answering. */
  private async storeEvents(target: EventClass, events: AnyEventDto[]): Promise<void> {
    for (const slice of slices(events, Lib.config.insertSliceSize * SLICES_PER_COMMIT)) {
      await setImmediate();
      this.cancellation?.throwIfAborted();
      const rows = target.fromDtos(slice);
      const replaced = await EventHelp.replaceRead(target, rows);
      await InsertQuery.orSync(rows);
      // The replaced keys are deleted only after the insert, so a failed insert never gets as far
      // as this delete.
      await DeleteQuery.byKey(target, ['composite', replaced]);
    }
  }

  private async storeMarkers(target: EventClass, metas: Markers): Promise<void> {
    await InsertQuery.orSync(metas);
    // Once a collar has a marker of its own, its deployments are no longer asked for through the
    // animal, so their markers under the same collar id go.
    if (metas[0] instanceof CollarDownloadEntity) {
      await DeleteQuery.byId(
        DeploymentDownloadEntity,
        metas.map(({ id }) => id),
      );
    }
    if (target === TrapEventEntity || this.isPositionTextShown) return;
    this.isPositionTextShown = true;
    LogUtil.do('Downloading positions...');
    ProgressWindowService.startPositionDownload();
  }

  private advance(): void {
    // The window of a cancelled run is gone, and the one that is open now may be the next run's.
    this.cancellation?.throwIfAborted();
    ProgressWindowService.eventProgress(++this.done, this.total);
  }
}
