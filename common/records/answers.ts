// The cloud may leave out of its answers what is empty, or write null in its place. Both halves read them here.

/** The members of a record that hold a list. */
export type ListName<Dto> = {
  [Name in keyof Dto]-?: NonNullable<Dto[Name]> extends readonly unknown[] ? Name : never;
}[keyof Dto];

/** A record as the cloud answers it, with the lists of these names also when they are empty. */
export const withLists = <Dto>(answer: Dto, names: readonly ListName<Dto>[]): Dto => ({
  ...answer,
  ...Object.fromEntries(names.map((name) => [name, answer[name] ?? []])),
});

/** A list as the cloud answers it. `names` are those of the lists in each of its records. */
export function listIn<One>(answer: One[] | null | undefined, names: readonly ListName<One>[] = []): One[] {
  if (!answer || names.length === 0) return answer ?? [];
  return answer.map((one) => withLists(one, names));
}

export interface NewRecord {
  id?: unknown;
  deployments?: readonly object[];
}

/** A new record as the cloud has made it. Its answer may hold the new numbers alone: the rest is as it was sent. */
export function madeOf<Made extends NewRecord>(sent: NewRecord, answer: Made): Made {
  const { id, deployments } = { ...answer };
  return {
    ...sent,
    ...answer,
    ...(deployments && {
      deployments: deployments.map((one, index) => ({ ...sent.deployments?.[index], animalId: id, ...one })),
    }),
  };
}
