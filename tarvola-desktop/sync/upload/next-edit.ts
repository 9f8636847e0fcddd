import { type Edit, withEdit } from '#common/records/edits';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { type ActionEntry, heldBy, isAbout, isEdit, madeBy, type Subject, subjectOf } from './entry-subjects';
import { UploadHelp } from './upload.help';

/** An addition with its deployment as the edit leaves it, except that a new animal cannot do without its own. */
function withDeploymentEdit(addition: UploadQueueEntry, edit: Edit): ActionEntry | undefined {
  if (addition.class === 'DeploymentUpload' && addition.dto) {
    return { ...addition, dto: withEdit(addition.dto, edit) };
  }
  if (addition.class !== 'ItemUpload' || !addition.dto?.deployments) return undefined;
  const [first, ...others] = addition.dto.deployments;
  const revised = withEdit(first, { ...edit, animalId: first.animalId });
  return { ...addition, dto: { ...addition.dto, deployments: [revised, ...others] } };
}

/**
 * A refused addition with the next waiting edit of the deployment that it makes, after those that it has already. The
 * edit has to wait for what is older and about the same, unless that waits for the addition itself.
 */
export async function withNextEdit(addition: UploadQueueEntry, known: readonly UploadQueueEntry[]) {
  const made = madeBy(addition);
  const held = heldBy(addition);
  const older: Subject[] = [];
  for (const entry of made.length > 0 ? await UploadHelp.getAll() : []) {
    const isNext = entry.class === 'DeploymentUpload' && isEdit(entry) && made.includes(subjectOf(entry));
    if (isNext && !known.some(({ time }) => time === entry.time)) {
      const revised = withDeploymentEdit(addition, entry.dto.edit);
      return revised && { revised, edit: entry, hasToWait: isAbout(entry, older) };
    }
    (isAbout(entry, held) ? held : older).push(...heldBy(entry));
  }
  return undefined;
}
