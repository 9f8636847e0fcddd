/*
 * Declares the operations for the user's account, preferences, API keys, stored filters, issue
 * reports and JSON logs. The five classes have empty bodies: their methods come from the tables
 * handed to apiClass, all on the same userPackage. An entry joins a verb and a path with, where
 * needed, a parameter list and an answer. The order of a parameter list is the order of the
 * method's arguments, so reordering one changes its callers.
 */
import { Injectable } from '@angular/core';
import type { ApiKeyCreationRequestDto, ApiKeyDto, CreatedApiKeyDto } from '#common/records/account/api-key';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { FilterPage, StoredFilterDto, StoredFilterInputDto } from '#common/records/account/stored-filter';
import type { UserDto } from '#common/records/account/user';
import { json, list, made, noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, patch, post, put } from '../frame/operation';
import { body, int32Path, optionalFormFile, query, textPath } from '../frame/parameters';
import { userPackage } from './package';

/**
 * Shared by the PUT and the PATCH of the preferences. Partial lets a caller of either leave fields
 * out, so the compiler does not ask for a full record on the PUT.
 */
const preferences = body<Partial<UserPreferencesDto>>('userPreferencesDto');
/**
 * Listing and adding name the page a filter belongs to; editing and deleting go by the filter's id
 * alone.
 */
const filterPage = query<FilterPage>('filterPage');
const storedFilter = body<StoredFilterInputDto>('storedFilterInputDto');

@Injectable({ providedIn: 'root' })
export class AccountAndPreferences extends apiClass(userPackage, {
  getUserAccount: get('/account', [], json<UserDto>()),
  createUserAccount: post('/account'),
  editUserData: put('/account', [body<Partial<UserDto>>('userAccountDto')]),
  getUserEmail: get('/account/my-email'),
  addAddress: post('/account/address', [body('userAddressDto')]),
  getUserPreferences: get('/account/userpreferences', [], json<UserPreferencesDto>()),
  putUserPreferences: put('/account/userpreferences', [preferences], json<UserPreferencesDto>()),
  patchUserPreferences: patch('/account/userpreferences', [preferences], json<UserPreferencesDto>()),
  getHeaderHidden: get('/account/userpreferences/headerhidden', [], json<boolean>()),
  setHeaderHidden: put('/account/userpreferences/headerhidden', [body<boolean>('body')]),
}) {}

/**
 * Creating a key answers with CreatedApiKeyDto while the list holds ApiKeyDto, so the two results
 * are not interchangeable. The id is a text path parameter here, unlike the numeric id of a stored
 * filter.
 */
@Injectable({ providedIn: 'root' })
export class APIKeys extends apiClass(userPackage, {
  getAllApiKeys: get('/api-keys', [], list<ApiKeyDto>()),
  createApiKey: post(
    '/api-keys',
    [body<ApiKeyCreationRequestDto>('apiKeyCreationRequestDto')],
    made<CreatedApiKeyDto>(),
  ),
  revokeApiKey: del('/api-keys/{id}', [textPath('id')], noAccept),
}) {}

/**
 * In editFilter the id comes first and the new content second, whereas addFilter takes the page
 * first.
 */
@Injectable({ providedIn: 'root' })
export class StoredFilters extends apiClass(userPackage, {
  getFilters: get('/filter-storage', [filterPage], list<StoredFilterDto>()),
  addFilter: post('/filter-storage', [filterPage, storedFilter], noAccept),
  editFilter: put('/filter-storage/{id}', [int32Path('id'), storedFilter], noAccept),
  deleteFilter: del('/filter-storage/{id}', [int32Path('id')], noAccept),
}) {}

/**
 * The first three arguments are all strings, so swapping the description and the subject compiles
 * without an error. The files go last, as an optional form parameter.
 */
@Injectable({ providedIn: 'root' })
export class ReportIssues extends apiClass(userPackage, {
  reportIssue: post(
    '/report-issue',
    [
      query<string>('description'),
      query<string>('applicationDescription'),
      query<string>('subject'),
      optionalFormFile<readonly Blob[]>('files'),
    ],
    noAccept,
  ),
}) {}

@Injectable({ providedIn: 'root' })
export class JSONLogs extends apiClass(userPackage, {
  addJsonLog: post('/json-logs', [body('jsonLogDto')], noAccept),
}) {}
