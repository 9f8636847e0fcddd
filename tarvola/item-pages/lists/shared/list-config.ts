/** What the tables of the four lists of items have in common. */
export const listConfig = {
  showCompactModeIcon: true,
  csvExportSelected: true,
  pagination: { internal: true },
  search: { internal: true, separators: [',', ';'] },
  sort: { internal: true },
  trackBy: (_index: number, { id }: { id: number }) => id,
};

export const sortedByName = { internal: true, initial: { column: 'name', direction: 'asc' } } as const;
