/*
 * Turns the user's collars, traps and deployments into download entries. Devices with the same
 * stored mark are bundled, so that one request can serve them all. Positions get requests of their
 * own, sized by the expected rows, and their entries carry the markers, while the other event
 * kinds of a bundle are fetched by entries that those wait for. The new mark is put on the markers
 * only at the end, when the requests have been built from the old ones. The markers are changed in
 * memory here and reach the database when the download step stores them.
 */
import type { EventRequestDto } from '#common/records/events/event-request';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { CollarDownloadEntity } from '#desktop/database/entities/downloads/collar-download.entity';
import { DeploymentDownloadEntity } from '#desktop/database/entities/downloads/deployment-download.entity';
import { TrapDownloadEntity } from '#desktop/database/entities/downloads/trap-download.entity';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { TrapEventEntity } from '#desktop/database/entities/events/trap-event.entity';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { EventHelp } from '#desktop/database/help/event.help';
import { RequestHelp } from '#desktop/database/help/request.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { LogUtil } from '#desktop/support/log.util';
import { SortUtil } from '#desktop/support/sort.util';
import type { UserDownload } from '../user-data/user-download.sync';
import type { DownloadEntry, Markers } from './download-entry';
import { downloadSettings } from './download-settings';

/**
 * Keyed by collar id for collars and by animal id for deployments.
 */
type PositionCounts = Map<number, number>;
type PositionJob = { metas: Markers; request?: EventRequestDto };

const idsOf = (items: AnyItemDto[]) => items.map(({ id }) => id);

/**
 * An item without a count is taken as having 0 positions.
 */
const positionCounts = (items: AnyItemDto[]): PositionCounts =>
  new Map(items.map(({ id, positionCount }) => [id, positionCount ?? 0]));

/** Whatever shares a mark can share its requests. */
const bundles = <Element>(elements: Element[], markOf: (element: Element) => number) => [
  ...Map.groupBy(elements, markOf).values(),
];

/**
 * A device without a stored marker gets a new one, so each id ends up in exactly one bundle.
 */
function deviceBundles<Marker extends { id: number; gtId: number }>(
  ids: number[],
  stored: Marker[],
  create: (id: number) => Marker,
): Marker[][] {
  const byId = new Map(stored.map((marker) => [marker.id, marker]));
  const markers = ids.map((id) => byId.get(id) ?? create(id));
  return bundles(markers, ({ gtId }) => gtId);
}

function bundleEntries(
  action: DownloadEntry['action'],
  request: EventRequestDto,
  positions: PositionJob[],
): DownloadEntry[] {
  // The position entries refer to these very objects, and the same objects go into the list,
  // because the download step looks them up by identity.
  const otherKinds = EventHelp.collarDownload().map((target) => ({ action, target, request }));
  const positionEntries = positions
    .filter(({ metas }) => metas.length > 0)
    .map((job) => ({ action, target: PositionEntity, ...job, waitsFor: otherKinds }));
  return [...otherKinds, ...positionEntries];
}

/** Asks only for collars whose count has changed, and for so many at once that the new positions fill one page. */
function positionBatches(bundle: CollarDownloadEntity[], counts: PositionCounts): PositionJob[] {
  // With a slice size of 100 and differences of 60, 50, 0 and 10, the first collar opens a batch.
  // The second would make 110, so it opens another. The third is unchanged, and the fourth joins
  // the second batch, which then expects 60. A collar that exceeds the size by itself still gets a
  // batch.
  const unchanged: CollarDownloadEntity[] = [];
  const batches: CollarDownloadEntity[][] = [];
  let expected = 0;
  for (const marker of bundle) {
    const count = counts.get(marker.id) ?? 0;
    const difference = count - (marker.positionCount ?? 0);
    if (difference === 0) {
      unchanged.push(marker);
      continue;
    }
    if (batches.length === 0 || expected + difference > downloadSettings.downloadSliceSize) {
      batches.push([]);
      expected = 0;
    }
    // The new count is stored with the marker, so only after its positions have arrived. If the
    // download fails, the old count stays in the database and the difference shows up again.
    marker.positionCount = count;
    batches[batches.length - 1].push(marker);
    expected += difference;
  }
  // Unchanged collars get no request, but their markers still move on to the new mark.
  return [...batches.map((metas) => ({ metas, request: RequestHelp.fromBundle(metas) })), { metas: unchanged }];
}

async function collarEntries(collars: AnyItemDto[]): Promise<DownloadEntry[]> {
  const stored = await SelectQuery.byId(CollarDownloadEntity, idsOf(collars));
  const counts = positionCounts(collars);
  return deviceBundles(idsOf(collars), stored, CollarDownloadEntity.fromId).flatMap((bundle) =>
    bundleEntries('getByCollar', RequestHelp.fromBundle(bundle), positionBatches(bundle, counts)),
  );
}

/**
 * Traps have a single event kind, so the entry that fetches it can carry the markers itself and
 * waits for no other.
 */
async function trapEntries(traps: AnyItemDto[]): Promise<DownloadEntry[]> {
  const stored = await SelectQuery.byId(TrapDownloadEntity, idsOf(traps));
  return deviceBundles(idsOf(traps), stored, TrapDownloadEntity.fromId).map((metas) => ({
    action: 'getByCollar',
    target: TrapEventEntity,
    request: RequestHelp.fromBundle(metas),
    metas,
  }));
}

/** For deployments whose collar the user cannot see: their events are asked for through the animal. */
async function deploymentEntries(deployments: DeploymentDto[], counts: PositionCounts): Promise<DownloadEntry[]> {
  const stored = await SelectQuery.byId(
    DeploymentDownloadEntity,
    deployments.map(({ collarId }) => collarId),
  );
  const marked = DeploymentEntity.fromDtos(deployments).map((deployment) => {
    const covering = stored.filter((marker) => marker.id === deployment.collarId && marker.covers(deployment));
    // Without a covering marker the mark is 0, which stands for a deployment that has not been
    // downloaded yet.
    const mark = Math.max(0, ...covering.map(({ gtId }) => gtId));
    return { animalId: deployment.animalId, meta: DeploymentDownloadEntity.fromDeployment(deployment, mark) };
  });

  return bundles(marked, ({ meta }) => meta.gtId).flatMap((bundle) => {
    // Only a known count of 0 makes a deployment idle. An animal that is not in the list gives
    // undefined and is still asked for.
    const active = bundle.filter(({ animalId }) => counts.get(animalId) !== 0);
    const idle = bundle.filter(({ animalId }) => counts.get(animalId) === 0);
    // The bundle shares one mark, so the first entry speaks for all. With a mark, one request
    // covers every active deployment; at 0 each gets a request built from its own marker.
    const positions =
      active.length > 0 && active[0].meta.gtId !== 0
        ? [{ metas: active.map(({ meta }) => meta), request: RequestHelp.fromDeploymentBundle(active) }]
        : active.map(({ meta, animalId }) => ({
            metas: [meta],
            request: RequestHelp.fromDeploymentMeta(meta, animalId),
          }));
    // Covers the idle deployments too, as a position count of 0 says nothing about the other event
    // kinds.
    const request = RequestHelp.fromDeploymentBundle(bundle);
    return bundleEntries('getByAnimal', request, [...positions, { metas: idle.map(({ meta }) => meta) }]);
  });
}

/** Works out which events to ask for, from the user download and the stored markers. It writes nothing. */
export class EventPrepareSync {
  @LogUtil.done
  static async do({ items, deployments }: Pick<UserDownload, 'items' | 'deployments'>): Promise<DownloadEntry[]> {
    const collars = items.get('collar') ?? [];
    const collarIds = new Set(idsOf(collars));
    const onForeignCollars = deployments.filter(({ collarId }) => !collarIds.has(collarId));
    const entries = [
      ...(await collarEntries(collars)),
      ...(await trapEntries(items.get('trap') ?? [])),
      ...(await deploymentEntries(onForeignCollars, positionCounts(items.get('animal') ?? []))),
    ];
    // Has to stay behind the building of all entries: bundles and requests go by the old marks,
    // and with the new one set earlier, the events in between would never be asked for.
    for (const { metas } of entries) {
      for (const marker of metas ?? []) marker.gtId = downloadSettings.gtId;
    }
    return SortUtil.eventDownloads(entries);
  }
}
