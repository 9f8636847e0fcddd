// The cloud may leave out of its answers what is empty, or write null in its place. Both halves read them here.

/** The members that hold a list in every record, also when that is empty. */
export type ListName<Dto> = {
  [Name in keyof Dto]-?: Dto[Name] extends readonly unknown[] ? Name : never;
}[keyof Dto];

/** A list as the cloud answers it, with the lists that each of its records holds. */
export function listIn<One>(answer: One[] | null | undefined, names: readonly ListName<One>[] = []): One[] {
  if (!answer || names.length === 0) return answer ?? [];
  return answer.map((one) => ({ ...one, ...Object.fromEntries(names.map((name) => [name, one[name] ?? []])) }));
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
