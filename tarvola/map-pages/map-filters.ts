/** The filters in the toolbar of a full map. */
export const mapFilters = ['utc', 'lastXRecords', 'mapFixType'];
