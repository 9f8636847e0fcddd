import type { ItemTarget } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { ItemHelp } from '#desktop/database/help/item.help';
import { orNothing, sendForList, sendForOptional } from '../rest/send';

const sharesOf = (target: ItemTarget, id: number) => `/user/${ItemHelp.toPathString(target)}/${id}/shares`;

const get = (target: ItemTarget, id: number) => sendForList<ShareDto>('get', sharesOf(target, id));

/**
 * The item's shares, if its users have these roles already. A change to one's own share takes away the right to repeat it, and
 * even to look, so that a repetition would be refused.
 */
async function findMade(target: ItemTarget, id: number, wanted: ShareDto[]): Promise<ShareDto[] | undefined> {
  const current = (await orNothing(get(target, id))) ?? [];
  const roleOf = (email: string) => current.find((share) => share.email === email.toLowerCase())?.role;
  return wanted.every(({ email, role }) => roleOf(email) === role) ? current : undefined;
}

const give = (method: 'add' | 'update') => (target: ItemTarget, id: number, shares: ShareDto[]) =>
  sendForList<ShareDto>(method, sharesOf(target, id), { body: shares, findMade: () => findMade(target, id, shares) });

export const ShareApi = {
  get,
  add: give('add'),
  update: give('update'),
  delete: (target: ItemTarget, id: number, shares: ShareDto[], keepAccess?: boolean) =>
    sendForOptional<ShareDto[]>('post', `${sharesOf(target, id)}/delete`, {
      body: shares,
      query: keepAccess ? { removeAccess: false } : {},
      findMade: () =>
        findMade(
          target,
          id,
          shares.map(({ email }) => ({ email })),
        ),
    }),
};
