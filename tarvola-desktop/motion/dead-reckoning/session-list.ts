import { ErrorEnum } from '#common/error.enum';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { RoleEnum } from '#common/records/role';
import { Check } from '#desktop/database/checks/check';
import type { SessionOverlap } from '#desktop/database/checks/dead-reckoning.check';
import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { CollarEntity } from '#desktop/database/entities/devices/collar.entity';
import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { RoleHelp } from '#desktop/database/help/role.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { CatchUtil } from '#desktop/support/catch.util';
import { SortUtil } from '#desktop/support/sort.util';
import { TimeUtil } from '#desktop/support/time.util';
import { DrQueryService, hasSameSpan, type Span } from './dr-query.service';

type Recordings = Pick<DrSessionDto, 'accSession' | 'magSession'>;

/** The fewest fixes that a session can be calibrated with. */
export const MIN_POSITIONS = 6;

/** The collars with both sensors and with motion files whose data the user manages. */
export async function getEnabledCollarIds(): Promise<number[]> {
  const withFiles = await SelectQuery.count.groupedByKey(MotionBinEntity, 'collarId');
  const managed = await SelectQuery.share.ownIds('collar', ...RoleHelp.allHigher(RoleEnum.READER));
  const collars = await SelectQuery.byId(
    CollarEntity,
    managed.filter((id) => withFiles.has(id)),
  );
  return collars.filter(({ device }) => UtilHardware.hasSensors(device.deviceType)).map(({ id }) => id);
}

/** Every pair of recordings that dead reckoning can run on. A collar without usable ones is passed over. */
export async function listSessions(): Promise<DrSessionDto[]> {
  const calibrations = await DrQueryService.getAllCalibrations();
  const sessions: DrSessionDto[] = [];
  for (const collarId of await getEnabledCollarIds()) {
    const deployments = await DeploymentDao.getByCollar(collarId).catch(() => []);
    const overlaps = await Check.deadReckoning.overlap(collarId).catch(() => []);
    for (const overlap of overlaps) {
      const session = await sessionOf(collarId, overlap);
      if (!session) continue;
      const deployment = longestDeployment(session, deployments);
      const own = cheapest(calibrationsOf(overlap, overlaps, calibrations));
      sessions.push({ ...session, ...(deployment && { deployment }), calibrations: own });
    }
  }
  return sessions;
}

/** What is added to stored calibrations has to adjoin them: a time that two of them hold is worked on and shown twice. */
export async function checkFitWithStored(session: DrSessionDto, added: Span[]): Promise<void> {
  const stored = cheapest(await storedCalibrations(session));
  const fresh = added.filter((span) => !stored.some((calibration) => hasSameSpan(calibration, span)));
  if (stored.length === 0 || fresh.length === 0) return;
  const all = SortUtil.byDate([...stored, ...fresh], ({ startDate }) => startDate);
  const isChain = all.slice(1).every(({ startDate }, index) => startDate === all[index].endDate);
  Check.do(isChain, ErrorEnum.OTHER_CALIBRATION_PERIOD);
}

/**
 * Deletes the calibrations that the record lists, and the unlisted ones of the same spans, with all that was made from
 * them. Those that a longer recording has brought to the session since then stay.
 */
export async function deleteCalibration(session: DrSessionDto): Promise<void> {
  const stored = await storedCalibrations(session);
  const cleared = stored.filter((it) => session.calibrations.some((listed) => hasSameSpan(listed, it)));
  await DrQueryService.deleteCalibrationIds(cleared.map(({ id }) => id));
}

async function storedCalibrations(session: DrSessionDto): Promise<DrCalibrationDto[]> {
  const overlaps = await Check.deadReckoning.overlap(session.collarId);
  return calibrationsOf(session, overlaps, await DrQueryService.getAllCalibrations());
}

async function sessionOf(collarId: number, overlap: SessionOverlap): Promise<DrSessionDto | undefined> {
  const summary = await SelectQuery.event
    .positionSummary(collarId, overlap.startDate, overlap.endDate)
    .catch(CatchUtil.ignore());
  if (!summary?.startDate || !summary.endDate) return undefined;
  if (summary.count < MIN_POSITIONS || Check.deadReckoning.isKestrelby(summary)) return undefined;
  const { count: numberOfPositions, startDate, endDate } = summary;
  return { ...overlap, collarId, numberOfPositions, startDate, endDate, calibrations: [] };
}

function longestDeployment(session: DrSessionDto, deployments: DeploymentDto[]): DeploymentDto | undefined {
  const sharedTime = (deployment: DeploymentDto) => {
    const { startDate, endDate } = TimeUtil.overlap(session, deployment);
    return TimeUtil.duration(startDate, endDate);
  };
  return deployments
    .filter((deployment) => sharedTime(deployment) > 0)
    .sort((a, b) => sharedTime(b) - sharedTime(a))[0];
}

/**
 * Those of the collar's calibrations that belong to a session. A longer recording takes the place of those within it, with
 * their calibrations.
 */
function calibrationsOf(session: Recordings, overlaps: SessionOverlap[], calibrations: DrCalibrationDto[]) {
  const placeOf = ({ accSession, magSession }: Recordings) => {
    const { startDate, endDate } = TimeUtil.overlap(accSession, magSession);
    return overlaps.find((listed) => listed.startDate <= startDate && listed.endDate >= endDate);
  };
  const place = Check.found(placeOf(session));
  return calibrations.filter((it) => it.collarId === session.accSession.collarId && placeOf(it) === place);
}

/** By start; of those with the same span, the one with the lowest cost. */
function cheapest(calibrations: DrCalibrationDto[]): DrCalibrationDto[] {
  const byCost = calibrations.toSorted((a, b) => (a.cost ?? Number.MAX_VALUE) - (b.cost ?? Number.MAX_VALUE));
  const distinct = byCost.filter((calibration) => byCost.find((it) => hasSameSpan(it, calibration)) === calibration);
  return SortUtil.byDate(distinct, ({ startDate }) => startDate);
}
