import { differingFields, type Edit, withEdit } from '#common/records/edits';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { type ActionEntry, heldBy, isAbout, isEdit, madeBy, type Subject, subjectOf } from './entry-subjects';
import { UploadHelp } from './upload.help';

const revise = <Dto extends object>(deployment: Dto, edit: Edit): Dto | undefined =>
  differingFields(deployment, edit).length > 0 ? withEdit(deployment, edit) : undefined;

/** An addition with its deployment as the edit leaves it, if it says something else so far. */
function withDeploymentEdit(addition: UploadQueueEntry, edit: Edit): ActionEntry | undefined {
  if (addition.class === 'DeploymentUpload' && addition.dto) {
    const dto = revise(addition.dto, edit);
    return dto && { ...addition, dto };
  }
  if (addition.class !== 'ItemUpload' || !addition.dto?.deployments) return undefined;
  const [first, ...others] = addition.dto.deployments;
  // A new animal cannot do without its own.
  const revised = revise(first, { ...edit, animalId: first.animalId });
  return revised && { ...addition, dto: { ...addition.dto, deployments: [revised, ...others] } };
}

/**
 * A refused addition with the next waiting edit of the deployment that it makes. The edit has to wait for what is older
 * and about the same, unless that waits for the addition itself.
 */
export async function withNextEdit(addition: UploadQueueEntry) {
  const made = madeBy(addition);
  const held = heldBy(addition);
  const older: Subject[] = [];
  for (const entry of made.length > 0 ? await UploadHelp.getAll() : []) {
    if (entry.class === 'DeploymentUpload' && isEdit(entry) && made.includes(subjectOf(entry))) {
      const revised = withDeploymentEdit(addition, entry.dto.edit);
      if (revised) return { revised, edit: entry, hasToWait: isAbout(entry, older) };
    }
    (isAbout(entry, held) ? held : older).push(...heldBy(entry));
  }
  return undefined;
}
