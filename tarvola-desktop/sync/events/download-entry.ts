import type { EventRequestDto } from '#common/records/events/event-request';
import type { CollarDownloadEntity } from '#desktop/database/entities/downloads/collar-download.entity';
import type { DeploymentDownloadEntity } from '#desktop/database/entities/downloads/deployment-download.entity';
import type { TrapDownloadEntity } from '#desktop/database/entities/downloads/trap-download.entity';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';

export type Markers = CollarDownloadEntity[] | TrapDownloadEntity[] | DeploymentDownloadEntity[];

/** One job of the event download. */
export interface DownloadEntry {
  action: 'getByCollar' | 'getByAnimal';
  target: EventClass;
  /** Absent when there is nothing to fetch, and only the markers move on. */
  request?: EventRequestDto;
  /** Stored when the entry is done. */
  metas?: Markers;
  /** A marker stands for all event kinds, so it also waits for these entries, which fetch the other kinds. */
  waitsFor?: DownloadEntry[];
}
