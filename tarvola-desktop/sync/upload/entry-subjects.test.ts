/*
 * Checks which queued changes have to wait for an older one. Each row pairs two entries built by
 * the small helpers, and the newer one waits exactly when the two have a subject in common. The
 * helpers share animal 1, collar 10 and group 5, so a row's numbers decide whether they meet.
 */
import { expect, test } from 'vitest';
import type { Edit } from '#common/records/edits';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { ShareUploadEntity } from '#desktop/database/entities/uploads/share-upload.entity';
import { WriteCommandUploadEntity } from '#desktop/database/entities/uploads/write-command-upload.entity';
import { isAbout, subjectsOf } from './entry-subjects';

/** Animal 1 is in group 5 and has worn collar 10 in deployment 20. */
const worn = { id: 20, animalId: 1, collarId: 10, startDate: '2026-01-01' };
const editItem = (kind: 'animal' | 'collar', id: number) =>
  new ItemUploadEntity('update', kind, id, { id, edit: { name: 'New' } });
/**
 * Member 1 stays in the record but is not named by the edit, so a new name concerns group 5 alone,
 * while an added animal 2 brings in that animal's presence.
 */
const editGroup = (edit: Edit) => new ItemUploadEntity('update', 'animalGroup', 5, { id: 5, membersIds: [1], edit });
/**
 * The edit itself names no collar; collar 10 comes from the whole record sent along with it.
 */
const editDeployment = (edit: Edit) => new DeploymentUploadEntity('update', 20, { ...worn, edit });
const deploy = (animalId: number, collarId: number) =>
  new DeploymentUploadEntity('add', 21, { ...worn, id: 21, animalId, collarId });
/**
 * Its first deployment claims the time of its collar: 10 meets the deployment above, 11 does not.
 */
const addAnimal = (collarId: number) =>
  new ItemUploadEntity('add', 'animal', 2, { id: 2, deployments: [{ ...worn, id: 22, animalId: 2, collarId }] });
/**
 * A deletion counts the deployments it lists, so this one also holds the time of collar 10.
 */
const deleteAnimal = new ItemUploadEntity('delete', 'animal', 1, { id: 1, deployments: [worn] });
/**
 * Group 5 and animal 1 have no subject in common here; only the access of the same address links
 * the two shares.
 */
const share = (kind: 'animal' | 'animalGroup', id: number) =>
  new ShareUploadEntity('add', kind, id, [{ email: 'vet@example.org', role: 'READER' }]);

test.each([
  {
    older: 'the end of a deployment',
    one: editDeployment({ endDate: '2026-02-01' }),
    newer: 'a new animal on its collar',
    other: addAnimal(10),
    waits: true,
  },
  {
    older: 'the end of a deployment',
    one: editDeployment({ endDate: '2026-02-01' }),
    newer: 'a new animal on another collar',
    other: addAnimal(11),
    waits: false,
  },
  { older: 'a new animal', one: addAnimal(11), newer: 'its next deployment', other: deploy(2, 12), waits: true },
  {
    older: 'a new animal',
    one: addAnimal(11),
    newer: 'the group that gets it',
    other: editGroup({ addedMembers: [2] }),
    waits: true,
  },
  {
    older: 'a new animal',
    one: addAnimal(11),
    newer: 'the new name of a group',
    other: editGroup({ name: 'Herd' }),
    waits: false,
  },
  {
    older: 'the deletion of an animal',
    one: deleteAnimal,
    newer: 'a new animal on its collar',
    other: addAnimal(10),
    waits: true,
  },
  {
    older: 'the edit of an animal',
    one: editItem('animal', 1),
    newer: 'a group that gets it',
    other: editGroup({ addedMembers: [1] }),
    waits: false,
  },
  {
    older: 'the share of a group',
    one: share('animalGroup', 5),
    newer: 'that of a member with the same user',
    other: share('animal', 1),
    waits: true,
  },
  {
    older: 'what a collar was told',
    one: WriteCommandUploadEntity.fromVirtualFence(10),
    newer: "the collar's new name",
    other: editItem('collar', 10),
    waits: false,
  },
])('$newer waits for $older: $waits', ({ one, other, waits }) => {
  expect(isAbout(other.toDto(), subjectsOf(one.toDto()))).toBe(waits);
});
