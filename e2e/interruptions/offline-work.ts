/*
 * Makes changes through the page while the cloud can't be reached, and later checks that the cloud
 * holds the result of each exactly once. The names, ids and values in `workOffline` and the
 * expectations in `checkOfflineWork` belong together and must be changed together.
 * `importedEvents` names the imported events for a comparison elsewhere.
 */
import type { Page } from '@playwright/test';
import assert from 'node:assert/strict';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { CloudStore } from '#stand-ins/cloud/store/cloud-store';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { eventName } from './stored';

const hourly = (count: number, values: Partial<AnyEventDto>) =>
  Array.from({ length: count }, (_, hour): AnyEventDto => {
    // `Date.UTC` carries hours past 23 into the following days, so each event gets a time of its
    // own: hour 25 is 01:00 on 2 January, and hour 1099 is 19:00 on 15 February.
    const time = new Date(Date.UTC(2024, 0, 1, hour)).toISOString();
    return { idDevice: 41001, acquisitionTime: time, scts: time, originCode: 'COLLAR', ...values };
  });

/** More positions than one upload request holds. */
const imports = [
  { type: 'Position' as const, events: hourly(1100, { latitude: 60, longitude: 15 }) },
  { type: 'Activity' as const, events: hourly(10, { activity1: 1, activity2: 2 }) },
];

/**
 * Built from the very events that are imported, so the two can't drift apart.
 */
export const importedEvents = imports.flatMap(({ type, events }) => events.map((event) => eventName(type, event)));

/** Changes for every queue. The later ones build on the earlier, under ids that the cloud will replace. */
export function workOffline(page: Page): Promise<void> {
  return page.evaluate(
    async ({ files, email }) => {
      // This runs in the page, where each call is awaited before the next. The order matters: the
      // group, the share and the second deployment all need the id that adding the animal gave.
      const { item, share, deployment, user, event } = _desktop;
      const [{ id: animalSpeciesId }] = await item.getAnimalSpecies();
      const deployments = [{ collarId: 41004, startDate: '2025-01-01T00:00:00.000Z' }];
      const animal = await item.add('animal', { id: null, name: 'Nova', animalSpeciesId, deployments });
      const group = await item.add('animalGroup', { id: null, name: 'Newcomers', membersIds: [animal.id] });
      await share.add('animal', animal.id, [{ email, role: 'READER' }]);
      // This deployment ends in 2020, before the animal's other one on the same collar begins in
      // 2025, so the two don't overlap.
      const earlier = { animalId: animal.id, collarId: 41004, startDate: '2020-01-01', endDate: '2020-02-01' };
      // The update builds on what `add` answered, so an edit is queued for a deployment that the
      // cloud doesn't know yet.
      await deployment.update({ ...(await deployment.add(earlier)), comment: 'edited' });
      await item.update('animal', { ...(await item.get('animal', animal.id)), name: 'Nova II' });
      await item.update('animalGroup', { ...group, name: 'Newcomers II' });
      await item.update('collar', { ...(await item.get('collar', 41002)), label: 'Spare' });
      // Takes away a share, whereas the one above grants one; the check expects no role for the
      // colleague here.
      await share.delete('collar', 41001, [{ email, role: 'DATA_MANAGER' }]);
      await user.setPreferences({ ...(await user.getPreferences()), mapMostRecentAmount: 77 });
      for (const { type, events } of files) await event.fileImport(type, events);
    },
    { files: imports, email: COLLEAGUE_EMAIL },
  );
}

/** Fails unless every change is in the cloud, and there only once. */
export function checkOfflineWork(store: CloudStore, commandsBefore: number): void {
  // Matches by the start of the name, so that "Nova" and "Nova II" are both found. An animal made
  // twice, or one left without its edit, then shows up as a difference.
  const named = (kind: 'animal' | 'animalGroup', name: string) =>
    store.items(kind).filter(({ record }) => record.name?.startsWith(name));
  const colleaguesRole = (kind: 'animal' | 'collar', id: number) =>
    store.item(kind, id)?.shares.find(({ email }) => email === COLLEAGUE_EMAIL)?.role;
  // The cloud gives the animal an id of its own, so it is looked up by name. If there is none, 0
  // stands in, and the comparison fails on the empty list of animals with a readable difference
  // instead of an exception.
  const animalId = named('animal', 'Nova').at(0)?.record.id ?? 0;
  // Compared as one object, so that a failure shows every difference at once. The order of the
  // deployments counts too: the animal's own first, then the edited one. `undefined` as second
  // role means that the colleague's share of collar 41001 is gone.
  assert.deepEqual(
    {
      animals: named('animal', 'Nova').map(({ record }) => record.name),
      groups: named('animalGroup', 'Newcomers').map(({ record }) => [record.name, record.membersIds]),
      deployments: store.state.deployments
        .filter(({ collarId }) => collarId === 41004)
        .map((deployment) => [deployment.animalId, deployment.comment]),
      roles: [colleaguesRole('animal', animalId), colleaguesRole('collar', 41001)],
      label: store.item('collar', 41002)?.shares.find(({ email }) => email === DEMO_EMAIL)?.label,
      preference: store.state.accounts.find(({ user }) => user.email === DEMO_EMAIL)?.preferences.mapMostRecentAmount,
      newCommands: store.state.commands.length - commandsBefore,
    },
    {
      animals: ['Nova II'],
      groups: [['Newcomers II', [animalId]]],
      deployments: [
        [animalId, undefined],
        [animalId, 'edited'],
      ],
      roles: ['READER', undefined],
      label: 'Spare',
      preference: 77,
      newCommands: 1,
    },
  );
}
