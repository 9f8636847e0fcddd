/*
 * Keeps the stored filters of an account, each belonging to one of two pages. Changes go through
 * ownFilter, which looks only in the caller's account and turns default filters away.
 */
import type { FilterPage, StoredFilterDto, StoredFilterInputDto } from '#common/records/account/stored-filter';
import { refuse } from '../refusal';
import { type Call, ID, type Route } from '../route';

function pageOf(call: Call): FilterPage {
  const page = call.query('filterPage');
  return page === 'COLLARS' || page === 'ANIMALS' ? page : refuse(400, `There is no filter page '${page}'.`);
}

function inputOf(call: Call): StoredFilterInputDto {
  const { name, filter, showOnDashboard } = call.body<StoredFilterInputDto>();
  // An empty filter object passes, since it is truthy: it selects everything, as the default 'All'
  // does.
  if (!name || !filter) refuse(400, 'A filter needs a name and values.');
  return { name, filter, showOnDashboard: showOnDashboard ?? false };
}

function ownFilter({ account, id }: Call): StoredFilterDto {
  const filter = account.filters.find((stored) => stored.id === id) ?? refuse(404, `Filter ${id} was not found.`);
  return filter.defaultFilter ? refuse(400, 'A default filter cannot be changed.') : filter;
}

function list(call: Call): StoredFilterDto[] {
  const page = pageOf(call);
  // The page is dropped from each answered filter, as the caller has just named it.
  return call.account.filters.flatMap(({ filterPage, ...filter }) => (filterPage === page ? [filter] : []));
}

function add(call: Call): void {
  const filter = { ...inputOf(call), filterPage: pageOf(call), defaultFilter: false };
  // Body and page have been checked by now, so a refused request takes no id.
  call.account.filters.push({ ...filter, id: call.store.nextId() });
}

function edit(call: Call): void {
  // The filter is looked up before the body is read, so an unknown id gives 404 whatever the body
  // holds. Leaving out showOnDashboard sets it to false rather than keeping it.
  Object.assign(ownFilter(call), inputOf(call));
}

function remove(call: Call): void {
  // ownFilter returns the stored object itself, so indexOf finds it by identity and never gives
  // -1, which would remove the last filter.
  call.account.filters.splice(call.account.filters.indexOf(ownFilter(call)), 1);
}

export const filterRoutes: Route[] = [
  ['GET', '/user/filter-storage', list],
  ['POST', '/user/filter-storage', add],
  ['PUT', `/user/filter-storage/${ID}`, edit],
  ['DELETE', `/user/filter-storage/${ID}`, remove],
];
