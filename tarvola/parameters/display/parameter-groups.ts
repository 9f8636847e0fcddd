/*
 * Turns a flat list of parameter rows into two levels, categories and their subcategories. The
 * rows are ordered once up front, and each subcategory filters that ordered list, so its rows keep
 * the order. Groups without rows fall away first, then the categories left without groups.
 */
import type { ParameterCategoryDto } from '#common/records/catalogue/parameter';
import type { ParameterWithData } from './parameter-with-data';

export interface ParameterGroup {
  id: string;
  title: string;
  parametersWithData: ParameterWithData[];
}

export interface ParameterItem {
  category: ParameterCategoryDto;
  subCategoriesWithParameters: ParameterGroup[];
}

/**
 * Sorts rows into categories and their subcategories, leaving out the empty ones.
 * A parameter whose subcategory is not listed by its category belongs nowhere.
 */
export function groupParameters(
  categories: readonly ParameterCategoryDto[],
  rows: readonly ParameterWithData[],
): ParameterItem[] {
  const sorted = rows.toSorted(
    (first, second) => (first.parameter.orderInSubcategory ?? 0) - (second.parameter.orderInSubcategory ?? 0),
  );
  // The empty name collects parameters without a subcategory and comes last unless the category
  // lists it itself. The Set keeps a name listed twice from giving two groups with one id.
  const groupsOf = ({ id, subcategories }: ParameterCategoryDto): ParameterGroup[] =>
    [...new Set([...(subcategories ?? []), ''])]
      .map((name) => ({
        id: `${id}/${name}`,
        title: name || 'No Subcategory',
        parametersWithData: sorted.filter(
          ({ parameter }) => parameter.categoryId === id && (parameter.subcategory ?? '') === name,
        ),
      }))
      .filter(({ parametersWithData }) => parametersWithData.length > 0);

  return categories
    .toSorted((first, second) => (first.order ?? 0) - (second.order ?? 0))
    .map((category) => ({ category, subCategoriesWithParameters: groupsOf(category) }))
    .filter(({ subCategoriesWithParameters }) => subCategoriesWithParameters.length > 0);
}
