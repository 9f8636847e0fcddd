import type { ItemTarget } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { ItemHelp } from '#desktop/database/help/item.help';
import { sendForList, sendForOptional } from '../rest/send';

const sharesOf = (target: ItemTarget, id: number) => `/user/${ItemHelp.toPathString(target)}/${id}/shares`;

export const ShareApi = {
  get: (target: ItemTarget, id: number) => sendForList<ShareDto>('get', sharesOf(target, id)),
  add: (target: ItemTarget, id: number, shares: ShareDto[]) =>
    sendForList<ShareDto>('add', sharesOf(target, id), { body: shares }),
  update: (target: ItemTarget, id: number, shares: ShareDto[]) =>
    sendForList<ShareDto>('update', sharesOf(target, id), { body: shares }),
  delete: (target: ItemTarget, id: number, shares: ShareDto[], keepAccess?: boolean) =>
    sendForOptional<ShareDto[]>('post', `${sharesOf(target, id)}/delete`, {
      body: shares,
      query: keepAccess ? { removeAccess: false } : {},
    }),
};
