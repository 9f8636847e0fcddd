/*
 * Joins the general updates with the special ones for items and shares, so that callers need only
 * one class.
 */
import { UpdateRowsQuery } from './update-rows.query';
import { UpdateCustomQuery } from './write/update-custom.query';

/** The entry for changing stored rows. */
export class UpdateQuery extends UpdateRowsQuery {
  static readonly itemFromDto = UpdateCustomQuery.itemFromDto;
  static readonly shareFromDto = UpdateCustomQuery.shareFromDto;
  static readonly shareFromItemDto = UpdateCustomQuery.shareFromItemDto;
}
