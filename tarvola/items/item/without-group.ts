/** The group name by which filters choose the items that are in no group. */
export const withoutGroup = 'Without group';
