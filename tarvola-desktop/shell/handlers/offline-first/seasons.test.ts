/*
 * Plays random field seasons and checks that the cloud ends up with what the user entered. A seed
 * drives all draws: fieldWork picks the steps, the first few online and the rest offline, and one
 * fault is drawn for the synchronisation that follows. view() turns the records into text that
 * doesn't depend on their numbers, and the text from before the synchronisation is compared with
 * that after the faulty run and after two undisturbed ones. The same seed repeats the same draws,
 * so the number in a test's title is enough to play it again.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Edit } from '#common/records/edits';
import type { DeploymentDto } from '#common/records/items/deployment';
import { generated } from '#common/testing/generated-cases';
import { useDatabase } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import type { Fault } from '#stand-ins/control/traffic';
import { DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { Random } from '#stand-ins/demo/random';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { call, useHandlers } from '../testing/use-handlers';

/** `npm run test:generated` plays many seasons from a fresh seed. */
const { TARVOLA_GENERATED_SEED: seed = '1', TARVOLA_GENERATED_CASES: isLong } = process.env;
/**
 * The seeds follow on from the first: with the default of 1 the short form plays 1, 2, 3 and 4,
 * the long one 1 to 100.
 */
const seeds = Array.from({ length: isLong ? 100 : 4 }, (_, index) => Number(seed) + index);
const STEPS = 20;

const faults: Fault[] = [
  { status: 504, times: 1 },
  { status: 429, times: 1 },
  { status: 500, times: 2 },
  { status: 503, times: 2 },
  { loseAnswer: true, times: 1 },
  { loseAnswer: true, status: 504, times: 1 },
  { cut: true, times: 2 },
];

const cloud = await useStandIns('small');
const { run } = useSynchronisation(useDatabase(), cloud);
useHandlers();

let collarIds: number[];
beforeEach(async () => {
  collarIds = cloud.control.seedCollars({ count: 4 });
  const shares = [{ email: DEMO_EMAIL, role: 'OWNER' as const }];
  for (const id of collarIds) cloud.control.putItem({ kind: 'collar', record: { id }, shares });
  await run();
});

const deployments = async () =>
  (await call('deployment', 'getAll')).filter(({ collarId }) => collarIds.includes(collarId));
const animals = async () => (await call('item', 'getAll', 'animal')).filter(({ name }) => name?.startsWith('Animal'));

/** What the user sees, by names: the cloud gives its own numbers to what was made offline. */
async function view() {
  // Deployments and group members are shown by the animal's name, since numbers change once the
  // cloud has given its own. That needs names that differ, which the day in each name provides.
  const names = new Map((await animals()).map(({ id, name }) => [id, name]));
  const groups = (await call('item', 'getAll', 'animalGroup')).filter(({ name }) => name?.startsWith('Group'));
  return [
    ...(await animals()).map(({ name, description }) => ({ name, description })),
    ...groups.map(({ name, membersIds = [] }) => ({ name, members: membersIds.map((id) => names.get(id)).sort() })),
    ...(await deployments()).map(({ id, animalId, ...deployment }) => ({ name: names.get(animalId), ...deployment })),
  ]
    .map((one) => JSON.stringify(one, Object.keys(one).sort()))
    .sort();
}

/** Work of a field season, as far as it is possible just then. Each step comes a day after the one before. */
function fieldWork(random: Random): () => Promise<unknown> {
  let day = 0;
  // The day is raised before each step, so the first one is dated 1 January 2026 and the twentieth
  // 20 January. Day 0 is never used for a step.
  const date = () => new Date(Date.UTC(2026, 0, day)).toISOString();
  // An empty list gives undefined, which the steps take as a sign that they are not possible just
  // now.
  const pick = <One>(list: readonly One[]): One | undefined => list[random.whole(0, list.length - 1)];
  const isOpen = ({ endDate }: DeploymentDto) => !endDate;
  const freeCollar = async () => {
    const worn = new Set((await deployments()).filter(isOpen).map(({ collarId }) => collarId));
    return pick(collarIds.filter((id) => !worn.has(id)));
  };
  const idleAnimal = async () => {
    const busy = new Set((await deployments()).filter(isOpen).map(({ animalId }) => animalId));
    return pick((await animals()).filter(({ id }) => !busy.has(id)));
  };
  const edit = async (deployment: DeploymentDto | undefined, change: Edit) => {
    // A change such as { collarId: undefined } means that no free collar was found. It is not
    // sent, since it would take the collar away instead of changing it.
    const isPossible = Object.values(change).every((value) => value !== undefined);
    return deployment && isPossible && call('deployment', 'update', deployment, true, change);
  };

  // The order counts, because the draw below treats places 0 to 2 apart from 3 to 9. With even
  // draws each of the first three comes once in 6 steps, each of the other seven once in 14. A new
  // step belongs at the end.
  const steps = [
    async () => {
      const collarId = await freeCollar();
      const [{ id: animalSpeciesId }] = await call('item', 'getAnimalSpecies');
      const first = collarId && { collarId, startDate: date(), weight: day, comment: `found on day ${day}` };
      return first && call('item', 'add', 'animal', { name: `Animal ${day}`, animalSpeciesId, deployments: [first] });
    },
    async () => edit(pick((await deployments()).filter(isOpen)), { endDate: date(), endType: 'REMOVED' }),
    async () => {
      const [collarId, animal] = [await freeCollar(), await idleAnimal()];
      return collarId && animal && call('deployment', 'add', { collarId, animalId: animal.id, startDate: date() });
    },
    async () => edit(pick(await deployments()), { weight: day }),
    async () => edit(pick((await deployments()).filter(isOpen)), { collarId: await freeCollar() }),
    async () => edit(pick((await deployments()).filter(isOpen)), { animalId: (await idleAnimal())?.id }),
    async () => {
      const deployment = pick(await deployments());
      return deployment && call('deployment', 'delete', deployment.id, true);
    },
    async () => {
      const animal = pick(await animals());
      return animal && call('item', 'delete', 'animal', animal.id);
    },
    async () => {
      // Both picks may fall on the same animal, which then stands in the list twice. With no
      // animal at all the list is empty and no group is made.
      const membersIds = [pick(await animals()), pick(await animals())].flatMap((animal) => animal?.id ?? []);
      return membersIds[0] && call('item', 'add', 'animalGroup', { name: `Group ${day}`, membersIds });
    },
    async () => {
      const animal = pick(await animals());
      return animal && call('item', 'update', 'animal', animal, false, { description: `seen on day ${day}` });
    },
  ];
  return async () => {
    day++;
    // The first three make room on a collar and take it, so they come more often.
    await steps[random.whole(0, 1) ? random.whole(0, 2) : random.whole(3, steps.length - 1)]();
  };
}

test.each(seeds)(
  'a season offline reaches the cloud as it was entered, whatever fault its synchronisation meets (%i)',
  generated,
  async (number) => {
    const random = new Random(number);
    const work = fieldWork(random);
    for (let step = 0; step < STEPS; step++) {
      // Steps 0 to 5 are played online and 6 to 19 offline, so offline work also touches records
      // that already have a number from the cloud.
      Lib.offline = step > STEPS / 4;
      // A step may be refused, but only with a text. An Error object fails the test here.
      await work().catch((refusal: unknown) => expect(refusal).toEqual(expect.any(String)));
    }
    const entered = await view();
    const fault = { ...faults[random.whole(0, faults.length - 1)], after: random.whole(0, 10) };
    cloud.control.addFault({ ...fault, path: '^/user/(animals|deployments)' });
    // The faulty run may reject, as only its effect on the data matters. The two runs after it are
    // not caught: they must succeed and empty the queue.
    await run().catch(() => undefined);
    cloud.control.clearFaults();
    expect(await view(), `after ${JSON.stringify(fault)}`).toEqual(entered);
    for (let again = 0; again < 2; again++) await run();
    expect(await UploadHelp.getList()).toEqual([]);
    expect(await view(), `after ${JSON.stringify(fault)}`).toEqual(entered);
  },
);
