import type { FilterPage, StoredFilterDto, StoredFilterInputDto } from '#common/records/account/stored-filter';
import { send, sendForOptional } from './send';

const filters = '/user/filter-storage';

async function getOfPage(filterPage: FilterPage) {
  const answer = await send<StoredFilterDto[]>('get', filters, { query: { filterPage } });
  return answer.map((filter) => ({ ...filter, filterPage }));
}

export const StoredFilterApi = {
  get: async () => (await Promise.all([getOfPage('COLLARS'), getOfPage('ANIMALS')])).flat(),
  add: (filterPage: FilterPage, filter: StoredFilterInputDto) =>
    sendForOptional<StoredFilterDto>('post', filters, { body: filter, query: { filterPage } }),
  edit: (id: number, filter: StoredFilterInputDto) =>
    sendForOptional<StoredFilterDto>('put', `${filters}/${id}`, { body: filter }),
  delete: (id: number) => sendForOptional('delete', `${filters}/${id}`),
};
