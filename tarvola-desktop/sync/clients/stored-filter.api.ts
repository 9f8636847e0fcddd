/*
 * Reads, adds, edits and deletes the stored filters of the collar and animal pages. The cloud is
 * asked for one page at a time, and each filter read is marked with its page.
 */
import type { FilterPage, StoredFilterDto, StoredFilterInputDto } from '#common/records/account/stored-filter';
import { createOnce } from './create-once';
import { sendDeletion, sendForList, sendForOptional } from '../rest/send';

const filters = '/user/filter-storage';

async function getOfPage(filterPage: FilterPage) {
  const answer = await sendForList<StoredFilterDto>('get', filters, { query: { filterPage } });
  return answer.map((filter) => ({ ...filter, filterPage }));
}

export const StoredFilterApi = {
  // Both pages are read at the same time and joined with the collars first. If one read fails, the
  // whole call fails.
  get: async () => (await Promise.all([getOfPage('COLLARS'), getOfPage('ANIMALS')])).flat(),
  // The page is part of what createOnce remembers, so the same filter added to both pages counts
  // as two additions. Within the page, the new filter is recognised by its name.
  add: (filterPage: FilterPage, filter: StoredFilterInputDto) =>
    createOnce(
      [filterPage, filter],
      () => getOfPage(filterPage),
      (joined) => joined.find(({ name }) => name === filter.name),
      (findMade) =>
        sendForOptional<StoredFilterDto>('post', filters, { body: filter, query: { filterPage }, findMade }),
    ),
  edit: (id: number, filter: StoredFilterInputDto) =>
    sendForOptional<StoredFilterDto>('put', `${filters}/${id}`, { body: filter }),
  delete: (id: number) => sendDeletion(`${filters}/${id}`),
};
