/*
 * Puts the removals of `DeleteCustomQuery` beside the inherited plain ones, so that callers need
 * one class. The fields are read once, when this class is evaluated, so the imported module must
 * have finished loading by then.
 */
import { DeleteRowsQuery } from './delete-rows.query';
import { DeleteCustomQuery } from './write/delete-custom.query';

/** The entry for removing rows with all that hangs on them. */
export class DeleteQuery extends DeleteRowsQuery {
  static readonly schedules = DeleteCustomQuery.schedules;
  static readonly schedule = DeleteCustomQuery.schedule;
  static readonly fenceRules = DeleteCustomQuery.fenceRules;
  static readonly userShare = DeleteCustomQuery.userShare;
  static readonly shares = DeleteCustomQuery.shares;
  static readonly item = DeleteCustomQuery.item;
  static readonly parameterDatas = DeleteCustomQuery.parameterDatas;
  static readonly lastData = DeleteCustomQuery.lastData;
  static readonly deployment = DeleteCustomQuery.deployment;
}
