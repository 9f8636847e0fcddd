import { SelectEventQuery } from './event/select-event.query';
import { SelectRowsQuery } from './select-rows.query';
import { SelectCustomQuery } from './select/select-custom.query';
import { SelectDtoQuery } from './select/select-dto.query';
import { SelectItemQuery } from './select/select-item.query';
import { SelectShareQuery } from './select/select-share.query';

/** The entry for reading rows, records and events. */
export class SelectQuery extends SelectRowsQuery {
  static readonly dto = SelectDtoQuery;
  static readonly event = SelectEventQuery;
  static readonly share = SelectShareQuery;
  static readonly item = SelectItemQuery;
  static readonly parameter = SelectCustomQuery.parameter;
  static readonly parameterData = SelectCustomQuery.parameterData;
  static readonly parameterDatas = SelectCustomQuery.parameterDatas;
  static readonly deviceTypes = SelectCustomQuery.deviceTypes;
  static readonly gtId = SelectCustomQuery.gtId;
}
