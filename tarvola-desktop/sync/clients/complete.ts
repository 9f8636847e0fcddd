import { enteredFor, isUnchanged, lackingIn, withEdit } from '#common/records/edits';
import { CatchUtil } from '#desktop/support/catch.util';
import { noteKept } from '../upload/work-notices';

/**
 * What is found in the place of a record that was to be made may be a colleague's, who knew less or something else. It
 * gets what it lacks, and the user is told where it goes on saying something else.
 */
export async function complete<Dto extends { id: number }>(
  title: string,
  found: Dto,
  record: object,
  update: (record: Dto) => Promise<Dto>,
): Promise<Dto> {
  const entered = enteredFor(record);
  const lacking = lackingIn(found, entered);
  const send = () => update(withEdit(found, lacking)).catch(CatchUtil.userUpload('complete'));
  // Of what a reader sends, the cloud takes only a part, without a word.
  const completed = isUnchanged(lacking) ? found : ((await send()) ?? found);
  await noteKept(title, entered, completed);
  return completed;
}
