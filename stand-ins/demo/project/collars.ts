/*
 * Turns herd entries into stored collars, animals, deployments and events. For each entry the
 * collar is built and stored first, then its wearer with a deployment, then the events, which need
 * the finished collar because its parameters, fence and means of communication shape them. A track
 * plan links the two halves: it fixes where, when and how often the collar took positions, and the
 * other events are derived from the same plan.
 */
import type { ComType } from '#common/records/enumerations/airtime';
import type { OriginCode } from '#common/records/enumerations/event';
import type { CoordinateDto } from '#common/records/geometry';
import type { DeviceItemDto } from '#common/records/items/device';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '../accounts';
import { speciesId } from '../catalogue/species';
import { buildDevice } from '../devices';
import { calvingSchedule, cameraSchedule, daytimeBeacon, fixesEvery } from '../schedules';
import { DAY, iso, MINUTE, startOfDay } from '../time';
import { displaced, type TrackPlan } from '../track';
import { collarEvents, type EventBatch } from './collar-events';
import { FOREST, habits, type HerdEntry, type Wearer } from './herd';
import { recordedWalk, trackWithRecordedWalk } from './recorded-walk';
import { type Period, type Scene, sharesFor } from './scene';

const colors = [
  '#e6550d',
  '#3182bd',
  '#31a354',
  '#756bb1',
  '#d6336c',
  '#0c8599',
  '#b8860b',
  '#5c940d',
  '#c92a2a',
  '#364fc7',
  '#a0522d',
  '#ae3ec9',
  '#087f5b',
];
const fieldStaff = ['Dana Moser', 'Jonas Brandl', 'Eva Novak'];

/**
 * Collars without a means of communication get TERMINAL, and planTrack uses the same entry when
 * comType is missing.
 */
const origins: Record<ComType, OriginCode> = {
  IRIDIUM: 'IRIDIUM',
  GLOBALSTAR: 'GLOBALSTAR',
  GSM: 'GSM_SMS',
  NB_IOT: 'NB_IOT',
  NO_COMMUNICATION: 'TERMINAL',
};

/**
 * Uses the last two digits, so collar 41001 and animal 101 both get index 1. From 13 on the
 * colours repeat: 15 % 13 = 2.
 */
const colorOf = (id: number) => colors[(id % 100) % colors.length];
/**
 * Herd entries give homes in kilometres, whereas displaced is handed metres here.
 */
const homeOf = ({ home: [east, north] }: Wearer) => displaced(FOREST, east * 1000, north * 1000);

/**
 * The corners are multiples of the home range, east and north of home. With a red deer's 1900
 * metres the first lies 2090 metres west and 950 metres north. The ring is left open here;
 * fenceCrossings closes it.
 */
function fenceAround(home: CoordinateDto, range: number): VirtualFenceConstructionRuleDto {
  const corners = [
    [-1.1, 0.5],
    [-0.2, 1.2],
    [1, 0.8],
    [1.2, -0.4],
    [0.3, -1.2],
    [-0.9, -0.8],
  ];
  return {
    insidePoint: home,
    fencePoints: corners.map(([east, north]) => displaced(home, east * range, north * range)),
  };
}

/**
 * Adds the animal once but a deployment on each call, because one animal may have worn two
 * collars. Animal 115 is created by the entry of 41015, the first in the herd, and 41024 then adds
 * just its older deployment.
 */
function addAnimal({ store, now }: Scene, entry: HerdEntry, wearer: Wearer): void {
  const { id, name, description, since, until, endType } = wearer;
  const daysAgo = (days: number) => startOfDay(now) - days * DAY;
  const home = homeOf(wearer);
  // The demo account sees the colleague's wolf only through its collar, and the moose without its collar.
  const roles: Record<number, HerdEntry['roles']> = { 105: [undefined, 'OWNER'], 106: ['READER', 'OWNER'] };
  if (!store.item('animal', id)) {
    const record = {
      id,
      name,
      description,
      animalSex: wearer.sex,
      animalSpeciesId: speciesId(wearer.species),
      colorRgbCode: colorOf(id),
      dateOfBirth: iso(Date.UTC(new Date(now).getUTCFullYear() - 3 - (id % 5), 4, 5 + (id % 20))),
      creationTimestamp: iso(daysAgo(since)),
      updateTimestamp: iso(daysAgo(until ?? since)),
      ...(endType === 'DEAD' && {
        dateOfDeath: iso(daysAgo(until ?? 0)),
        deathComment: 'Killed by a lynx; carcass found under a spruce',
      }),
    };
    store.addItem('animal', record, sharesFor(roles[id] ?? entry.roles));
  }
  // The deployment id comes from the collar's last two digits (41024 gives 524), so these must
  // differ between collars. The end falls on the last millisecond of its day: with until 271 that
  // is just before the start of a deployment with since 270, and the two don't overlap. Without
  // until the deployment stays open.
  store.state.deployments.push({
    id: 500 + (entry.id % 100),
    animalId: id,
    collarId: entry.id,
    startDate: iso(daysAgo(since)),
    age: 'TWO_TO_NINE_YEARS',
    weight: Math.round(habits[wearer.species][1] * (wearer.sex === 'MALE' ? 1.2 : 0.9)),
    startLatitude: home.latitude,
    startLongitude: home.longitude,
    startPerson: fieldStaff[id % 3],
    comment: id % 2 ? 'Darted at the winter feeding site' : 'Caught in a box trap',
    ...(until && { endDate: iso(daysAgo(until - 1) - 1), endType, endPerson: fieldStaff[(id + 1) % 3] }),
  });
}

function planTrack({ now, historyDays }: Period, entry: HerdEntry, wearer: Wearer, collar: DeviceItemDto): TrackPlan {
  const [range, , fixMinutes] = habits[wearer.species];
  const hasDied = wearer.endType === 'DEAD';
  // An explicit silentFor wins. A dead animal's collar goes on reporting, whereas one that came
  // off is quiet from the day its deployment ended.
  const quietDays = entry.silentFor ?? (hasDied ? 0 : (wearer.until ?? 0));
  const interval = fixMinutes * MINUTE;
  // Rounded down below to a multiple of the interval: with hourly fixes and a present of 00:20,
  // last is 00:10 and the track ends at 00:00.
  const last = now - quietDays * DAY - 10 * MINUTE;
  return {
    collarId: entry.id,
    home: homeOf(wearer),
    range,
    from: startOfDay(now) - Math.min(wearer.since, historyDays) * DAY,
    to: last - (last % interval),
    interval,
    originCode: origins[collar.comType ?? 'NO_COMMUNICATION'],
    lastVoltage: entry.voltage ?? 3.38 + (entry.id % 7) * 0.03,
    diedAt: hasDied ? startOfDay(now) - (wearer.until ?? 0) * DAY : undefined,
  };
}

/**
 * Changes the collar in place. The fence rule set here is what collarEvents later turns into
 * crossings, so this has to run before the events are made.
 */
function setUpFor(wearer: Wearer, entry: HerdEntry, collar: DeviceItemDto, now: number): void {
  const [range, , fixMinutes] = habits[wearer.species];
  const year = new Date(now).getUTCFullYear();
  // An entry with parameter 10:17 gets the calving schedule instead of the regular fixes of its
  // species.
  const schedules = [entry.user?.['10:17'] ? calvingSchedule(year) : fixesEvery(fixMinutes), daytimeBeacon()];
  if (entry.user?.['14:2']) schedules.push(cameraSchedule(year));
  if (entry.user?.['10:5']) schedules.push(fixesEvery(15, 'PROXIMITY'));
  if (entry.hasFence) {
    schedules.push(fixesEvery(30, 'VIRTUAL_FENCE'));
    collar.virtualFenceConstructionRules = [fenceAround(homeOf(wearer), range)];
  }
  // The deployment's schedules go in front of those the device already has.
  collar.schedules = [...schedules, ...(collar.schedules ?? [])];
}

/** A collar with the parameters, schedules and fence of its deployment. */
export function buildCollar(entry: HerdEntry, now: number): DeviceItemDto {
  const { id, type, wearer, roles } = entry;
  // A fence also needs its parameter, so 11:1 is set here rather than in each herd entry.
  const user = { ...entry.user, ...(entry.hasFence && { '11:1': 1 }) };
  const isColleagues = roles?.[1] === 'OWNER';
  // The entry's fields come last and can replace anything built before them, such as
  // networkStatus.
  const collar: DeviceItemDto = {
    ...buildDevice({ id, type, user }, now),
    colorRgbCode: colorOf(id),
    airtimeOwnerEmails: [isColleagues ? COLLEAGUE_EMAIL : DEMO_EMAIL],
    airtimeOwnerNames: [fieldStaff[isColleagues ? 1 : 0]],
    ...entry.fields,
  };
  if (wearer) setUpFor(wearer, entry, collar, now);
  return collar;
}

/** All that a collar has recorded on its animal. */
export function recordedEvents(period: Period, entry: HerdEntry, collar: DeviceItemDto): EventBatch[] {
  // A collar on the shelf has no home or species to plan a track from.
  if (!entry.wearer) return [];
  const plan = planTrack(period, entry, entry.wearer, collar);
  const positions = trackWithRecordedWalk(period, plan);
  // The positions have to be complete first, as the fence crossings are read off them.
  return [['Position', positions], ...collarEvents(period.historyDays, collar, plan, positions)];
}

export function addCollars(scene: Scene): void {
  scene.store.state.recordedWalk = recordedWalk(scene);
  for (const entry of scene.herd) {
    const { wearer, roles, label } = entry;
    const collar = buildCollar(entry, scene.now);
    // The label is the demo account's own note, so the colleague's share goes without it. On 41006
    // the demo account has no role.
    const shares = sharesFor(roles).map((share) => (share.email === DEMO_EMAIL ? { ...share, label } : share));
    scene.store.addItem('collar', collar, shares);
    if (wearer) addAnimal(scene, entry, wearer);
    for (const [type, events] of recordedEvents(scene, entry, collar)) scene.store.events.add(type, events);
  }
}
