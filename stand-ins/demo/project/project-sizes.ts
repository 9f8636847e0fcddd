export const projectNames = ['demo', 'small', 'empty'] as const;

/** "empty" has the two accounts and nothing else; "small" is a few days of the demo project's first collars. */
export type ProjectName = (typeof projectNames)[number];

export const historyDaysOf: Record<ProjectName, number> = { demo: 480, small: 5, empty: 0 };
