/*
 * Plays a random history in which two users, each on a computer of their own, edit the same
 * animals, group and deployment while faults disturb the cloud. A `Choice` pairs a way to set a
 * value through the page with a way to read it from the cloud's state. The test remembers the last
 * value chosen for each, clears the faults, synchronizes both computers, repeats refused changes
 * and compares the two sides.
 */
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import type { Edit } from '#common/records/edits';
import { findAccount } from '#stand-ins/cloud/account/accounts';
import type { CloudState } from '#stand-ins/cloud/store/state';
import type { Fault } from '#stand-ins/control/traffic';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { Random } from '#stand-ins/demo/random';
import { expect, test } from './support/fixtures';
import { signIn } from './support/sign-in';

/** `npm run test:generated` plays a longer history with a fresh seed. */
const { TARVOLA_GENERATED_SEED: seed = '1', TARVOLA_GENERATED_CASES: isLong } = process.env;
/**
 * Any non-empty text in the variable selects the long history.
 */
const STEPS = isLong ? 120 : 40;

const GROUP = 201;
const animals = [101, 102, 103];

/** What one of the two users changes alone, so that the last choice has to be the cloud's in the end. */
interface Choice {
  name: string;
  /**
   * One of these is drawn for each edit, so the same value may be set twice in a row.
   */
  values: unknown[];
  /**
   * Rejects when the application refuses the change; the test then repeats it after the faults are
   * cleared.
   */
  set(page: Page, value: unknown): Promise<unknown>;
  /**
   * Must answer in the same form as `values`, since the two are compared directly.
   */
  read(state: CloudState): unknown;
}

/**
 * The callback runs inside the page and can't see variables of this module, hence the arguments.
 * The item is fetched anew for each edit, so that the change applies to what that computer
 * currently holds.
 */
const editItem = (page: Page, kind: 'animal' | 'animalGroup', id: number, edit: Edit) =>
  page.evaluate(
    async ([target, itemId, changes]) =>
      _desktop.item.update(target, await _desktop.item.get(target, itemId), false, changes),
    [kind, id, edit] as const,
  );

const animal = (id: number, field: 'description' | 'deathComment'): Choice => ({
  name: `${field} of animal ${id}`,
  values: [null, 'lame', 'with a calf', 'seen at the river'],
  set: (page, value) => editItem(page, 'animal', id, { [field]: value }),
  // A field missing in the cloud counts as null, so that clearing it compares equal to the chosen
  // null.
  read: ({ items }) => items.animal[id].record[field] ?? null,
});

const member = (id: number): Choice => ({
  name: `animal ${id} in the group`,
  values: [true, false],
  // Only the one id is sent as added or removed, not the whole list; the users change different
  // members of the same group, and neither may undo the other's.
  set: (page, isIn) => editItem(page, 'animalGroup', GROUP, { [isIn ? 'addedMembers' : 'removedMembers']: [id] }),
  read: ({ items }) => items.animalGroup[GROUP].record.membersIds?.includes(id),
});

const deployment = (field: 'endDate' | 'weight', values: unknown[]): Choice => ({
  name: `${field} of the deployment`,
  values: [null, ...values],
  // The deployment is looked up again for each edit, and the first one listed for animal 101 is
  // taken, the same animal by which `read` finds it in the cloud.
  set: (page, value) =>
    page.evaluate(
      async ([animalId, edit]) => {
        const [shown] = await _desktop.deployment.getByAnimal(animalId);
        return _desktop.deployment.update(shown, false, edit);
      },
      [animals[0], { [field]: value }] as const,
    ),
  read: ({ deployments }) => deployments.find(({ animalId }) => animalId === animals[0])?.[field] ?? null,
});

const preference = (email: string): Choice => ({
  name: `markers of ${email}`,
  values: [true, false],
  // Preferences are set as a whole, so the change is laid over the current ones to keep the rest.
  set: (page, showMarkers) =>
    page.evaluate(
      async (change) => _desktop.user.setPreferences({ ...(await _desktop.user.getPreferences()), ...change }),
      { showMarkers: Boolean(showMarkers) },
    ),
  read: (state) => findAccount(state, email)?.preferences.showMarkers,
});

/**
 * No choice stands in both lists. The users meet on the same records but in different fields: on
 * animal 101 one edits the description and the other the death comment. With a shared field the
 * expected value would depend on who synchronized last.
 */
const users = {
  [DEMO_EMAIL]: [
    animal(101, 'description'),
    animal(102, 'deathComment'),
    member(102),
    deployment('endDate', [`${new Date().toISOString().slice(0, 10)}T23:59:59.999Z`]),
    preference(DEMO_EMAIL),
  ],
  [COLLEAGUE_EMAIL]: [
    animal(101, 'deathComment'),
    animal(102, 'description'),
    member(103),
    deployment('weight', [70, 71]),
    preference(COLLEAGUE_EMAIL),
  ],
};

const faults: Fault[] = [
  { cut: true },
  { loseAnswer: true, times: 1 },
  { method: 'PUT', status: 500, times: 2 },
  { method: 'PUT', status: 429, times: 1 },
];

test('what two users change reaches the cloud, whatever disturbs it', async ({ cloud, launch, session }) => {
  test.setTimeout(900_000);
  const emails = [DEMO_EMAIL, COLLEAGUE_EMAIL] as const;
  const shares = emails.map((email) => ({ email, role: 'DATA_MANAGER' as const }));
  for (const id of animals) await cloud.steer('putItem', { kind: 'animal', record: { id }, shares });
  await cloud.steer('putItem', { kind: 'animalGroup', record: { id: GROUP, membersIds: animals }, shares });
  const computers = await Promise.all(
    emails.map(async (email) => {
      // A home folder for each user keeps their local data apart, as on two computers.
      const shell = await launch({ environment: { TARVOLA_HOME: join(session.home, email) } });
      return { choices: users[email], page: await signIn(shell, email) };
    }),
  );

  // No draw depends on how a call ended, so the same seed and number of steps give the same
  // sequence of actions.
  const random = new Random(Number(seed));
  const pick = <Value>(values: readonly Value[]) => values[random.whole(0, values.length - 1)];
  const synchronize = (page: Page) => page.evaluate(() => _desktop.app.sync());
  const wanted = new Map<Choice, unknown>();
  const refused = new Map<Choice, Page>();
  for (let step = 0; step < STEPS; step++) {
    const { choices, page } = pick(computers);
    const chance = random.next();
    // A tenth of the steps each adds a fault, clears the faults or synchronizes; the remaining
    // seven tenths edit something. A failing synchronization is expected here and ignored.
    if (chance < 0.1) await cloud.steer('addFault', pick(faults));
    else if (chance < 0.2) await cloud.steer('clearFaults');
    else if (chance < 0.3) await synchronize(page).catch(() => undefined);
    else {
      const choice = pick(choices);
      const value = pick(choice.values);
      wanted.set(choice, value);
      // A new attempt replaces an earlier refusal of the same choice; otherwise the value would be
      // set again at the end without need.
      refused.delete(choice);
      await choice.set(page, value).catch(() => refused.set(choice, page));
    }
  }

  await cloud.steer('clearFaults');
  // With the faults gone there is no excuse left: both computers must synchronize successfully.
  for (const { page } of computers) expect(await synchronize(page)).toEqual({ success: true });
  // Whoever was told that a change has failed makes it again.
  for (const [choice, page] of refused) await choice.set(page, wanted.get(choice));
  const state = await cloud.steer('state');
  // Covers only the choices that were drawn at least once, keyed by name so that a mismatch tells
  // which one differs.
  const named = (read: (choice: Choice) => unknown) =>
    Object.fromEntries([...wanted.keys()].map((choice) => [choice.name, read(choice)]));
  expect(named((choice) => choice.read(state))).toEqual(named((choice) => wanted.get(choice)));
});
