/*
 * Turns a device's parameters, schedules and fence rules into one document of categories with
 * readable texts. Parameters are joined with their user and factory entries, filtered, grouped and
 * then formatted one by one. Custom categories and the schedule and fence sections follow them in
 * that order.
 */
import type { ParameterCategoryDto, ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { ScheduleHelper } from '#web/shared/schedules/schedule-helper';
import { ParameterFormatService } from './parameter-format.service';
import { groupParameters } from './parameter-groups';
import { entriesByParameterId, type ParameterWithData } from './parameter-with-data';

export interface ExportedParameter {
  id: string;
  name: string;
  /**
   * Undefined for a value type that cannot be shown; the key is then absent from the JSON.
   */
  value?: string;
}

export interface ExportCategory {
  name: string;
  subcategories: { name: string; parameters?: ExportedParameter[]; data?: unknown }[];
}

export interface ParameterExportSource {
  parameters?: readonly (ParameterDto & { userAccess?: UserAccess })[];
  categories?: readonly ParameterCategoryDto[];
  parameterDataList?: readonly ParameterDataEntry[];
  /** When not empty, only parameters with one of these rights are written. */
  userAccess?: readonly UserAccess[];
  /** The keys that head the document. */
  metadata?: object;
  includeExportedAt?: boolean;
  customCategories?: readonly ExportCategory[];
  /** One for each schedule type. */
  filteredSchedules?: readonly ScheduleDto[];
  virtualFenceConstructionRules?: readonly VirtualFenceConstructionRuleDto[];
}

export interface ParameterExportDocument {
  categories: ExportCategory[];
  exportedAt?: string;
}

const format = new ParameterFormatService();

/** A device's configuration in readable form, to be saved as JSON. */
export function buildParameterExportDocument(source: ParameterExportSource): ParameterExportDocument {
  const { metadata, customCategories = [], includeExportedAt = true } = source;
  // The order of the keys is that of the saved text. Later keys win, so `categories` in the
  // metadata would be replaced. Spreading `false` adds nothing, which leaves out `exportedAt`.
  return {
    ...metadata,
    categories: [
      ...buildParameterCategories(source),
      ...customCategories,
      ...buildScheduleExportCategories(source.filteredSchedules, source.virtualFenceConstructionRules),
    ],
    ...(includeExportedAt && { exportedAt: new Date().toISOString() }),
  };
}

export function buildScheduleExportCategories(
  schedules?: readonly ScheduleDto[],
  fenceRules?: readonly VirtualFenceConstructionRuleDto[],
): ExportCategory[] {
  const sections: ExportCategory[] = [];
  if (schedules?.length) {
    // Takes `userDefined` out of the written data without changing the schedule itself.
    const subcategories = schedules.map(({ userDefined, ...data }) => ({
      name: ScheduleHelper.toLowerCase(data.scheduleType) ?? 'Unknown Schedule',
      data,
    }));
    sections.push({ name: 'Schedules', subcategories });
  }
  if (fenceRules?.length) {
    sections.push({ name: 'Virtual Fence Map', subcategories: [{ name: 'Rules', data: fenceRules }] });
  }
  return sections;
}

function buildParameterCategories(source: ParameterExportSource): ExportCategory[] {
  const { parameters = [], categories = [], userAccess = [] } = source;
  const entries = entriesByParameterId(source.parameterDataList ?? []);
  // A parameter needs an id and an entry in the data list. When rights are asked for, one without
  // `userAccess` drops out too.
  const rows = parameters
    .filter(({ id }) => id && entries.has(id))
    .filter((parameter) => userAccess.length === 0 || userAccess.some((access) => access === parameter.userAccess))
    .map((parameter) => ({ parameter, ...entries.get(parameter.id) }));
  // Drops categories without an id or a name before the grouping, so that none becomes a section
  // without a title.
  const named = categories.filter(({ id, name }) => id && name);

  return groupParameters(named, rows).map(({ category, subCategoriesWithParameters }) => ({
    name: category.name,
    subcategories: subCategoriesWithParameters.map(({ title, parametersWithData }) => ({
      name: title,
      parameters: parametersWithData.map(exportParameter),
    })),
  }));
}

function exportParameter({ parameter, user, factory }: ParameterWithData): ExportedParameter {
  // No preset pattern parameter is passed, so a VHF pulse type is written as its stored code.
  const [userText, factoryText] = [user, factory].map((entry) => format.getFormattedData(entry, parameter));
  // Only the empty text gives way to the factory's. Undefined marks a type that cannot be shown
  // and stays: a user entry without data over a factory value of "3" exports "3".
  const value = userText === '' ? factoryText : userText;
  return { id: parameter.id, name: parameter.name || parameter.id, value };
}
