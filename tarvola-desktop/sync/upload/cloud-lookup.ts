import { differingFields, enteredFor, isUnchanged, lackingIn, withEdit } from '#common/records/edits';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { DeploymentDto, NewDeploymentDto } from '#common/records/items/deployment';
import { itemIdOf } from '#desktop/database/help/item-id';
import { ItemHelp } from '#desktop/database/help/item.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { ConvertUtil } from '#desktop/support/convert.util';
import { DeploymentApi } from '../clients/deployment.api';
import { UserItemApi } from '../clients/user-item.api';
import { orNothing } from '../rest/send';
import type { Made } from './entry-numbers';
import { type Addition, subjectOf } from './entry-subjects';
import { UploadHelp } from './upload.help';
import { deploymentTitle, itemTitle, noteKept } from './work-notices';

/**
 * What is found in the place of a record that was to be made may be a colleague's, who knew less or something else. It
 * gets what it lacks, and the user is told where it goes on saying something else.
 */
async function complete<Dto extends { id: number }>(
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

const completeDeployment = (found: DeploymentDto, sent: NewDeploymentDto) =>
  complete(deploymentTitle(found.animalName), found, { ...sent, animalId: found.animalId }, DeploymentApi.update);

const startDay = ({ startDate }: NewDeploymentDto) =>
  ConvertUtil.timeToString(ConvertUtil.stringToTime(startDate))?.slice(0, 'yyyy-mm-dd'.length);

/** A collar has one deployment a day. */
const findOnDay = async (sent: NewDeploymentDto) =>
  (await orNothing(DeploymentApi.getByCollar(sent.collarId)))?.find((one) => startDay(one) === startDay(sent));

/** A colleague may have renamed the animal meanwhile, but each user gives it a colour of their own. */
async function findAnimal(sent: NewItemDto): Promise<{ animal: AnyItemDto; deployment: DeploymentDto } | undefined> {
  const [first] = sent.deployments ?? [];
  const deployment = first && (await findOnDay(first));
  const animal = deployment && (await orNothing(UserItemApi.get('animal', deployment.animalId)));
  const isSame = animal?.name === sent.name || (sent.colorRgbCode && animal?.colorRgbCode === sent.colorRgbCode);
  return animal && isSame ? { animal, deployment } : undefined;
}

/** Whether the database has held the cloud's item, if only under the number that it was given offline. */
async function isKnown(kind: ItemTarget, id: number): Promise<boolean> {
  const mappings = await UploadHelp.getMappings();
  if (mappings.some((mapping) => mapping.kind === kind && mapping.onlineId === id)) return true;
  // Its deletion may still wait.
  if ((await UploadHelp.getAll()).some((entry) => subjectOf(entry) === itemIdOf(kind, id))) return true;
  return (await SelectQuery.count.byId(ItemHelp.fromString(kind), id)) > 0;
}

/** The user's own group with the same name and members, if it has come into being since the last synchronisation. */
async function findGroup(target: ItemTarget, { name, membersIds }: NewItemDto): Promise<AnyItemDto | undefined> {
  const members = new Set(membersIds);
  for (const group of await UserItemApi.getAll(target)) {
    const isAlike = group.name === name && members.symmetricDifference(new Set(group.membersIds)).size === 0;
    if (isAlike && group.role === 'OWNER' && !(await isKnown(target, group.id))) return group;
  }
  return undefined;
}

/** A colleague's record will hardly hold all that was entered here. */
const saysAll = (found: DeploymentDto, sent: NewDeploymentDto) => differingFields(found, enteredFor(sent)).length === 0;

/** What an attempt to make a deployment has left whose answer was lost. */
export async function findDeployment(sent: NewDeploymentDto): Promise<DeploymentDto | undefined> {
  const found = await findOnDay(sent);
  return found && saysAll(found, sent) ? found : undefined;
}

/** The same for an animal or a group. */
export async function findItem(target: ItemTarget, sent: NewItemDto): Promise<AnyItemDto | undefined> {
  if (target !== 'animal') return findGroup(target, sent);
  const { animal, deployment } = (await findAnimal(sent)) ?? {};
  const isOwn = sent.colorRgbCode
    ? animal?.colorRgbCode === sent.colorRgbCode
    : deployment &&
      sent.deployments?.every((first) => saysAll(deployment, { ...first, animalId: deployment.animalId }));
  return animal && deployment && isOwn ? { ...animal, deployments: [deployment] } : undefined;
}

export async function findMade(addition: Addition): Promise<Made | undefined> {
  if (addition.class === 'DeploymentUpload') return addition.dto && findDeployment(addition.dto);
  return addition.dto && findItem(addition.target.target, addition.dto);
}

async function mergeWithTheirDeployment(sent: NewDeploymentDto): Promise<DeploymentDto | undefined> {
  const found = await findOnDay(sent);
  return found && found.animalId === sent.animalId ? completeDeployment(found, sent) : undefined;
}

async function mergeWithTheirAnimal(sent: NewItemDto): Promise<AnyItemDto | undefined> {
  const [first] = sent.deployments ?? [];
  const found = first && (await findAnimal(sent));
  if (!found) return undefined;
  const deployments = [await completeDeployment(found.deployment, first)];
  const title = itemTitle('animal', found.animal.name);
  const completed = await complete(title, found.animal, sent, (animal) => UserItemApi.update('animal', animal));
  return { ...completed, deployments };
}

/** What a colleague has entered, too, so that the cloud refuses it. It gets what it lacks of what was entered here. */
export async function mergeWithTheirs(addition: Addition): Promise<Made | undefined> {
  if (addition.class === 'DeploymentUpload') return addition.dto && mergeWithTheirDeployment(addition.dto);
  return addition.dto && mergeWithTheirAnimal(addition.dto);
}
