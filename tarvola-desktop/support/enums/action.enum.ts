/** Actions on items, shares, deployments and events. The values are channel names and are stored in the upload queue. */
export const ActionEnum = {
  GET: 'get',
  GET_ALL: 'getAll',
  GET_BY_ANIMAL: 'getByAnimal',
  GET_BY_COLLAR: 'getByCollar',
  COUNT_BY_ANIMAL: 'countByAnimal',
  COUNT_BY_COLLAR: 'countByCollar',
  ADD: 'add',
  UPDATE: 'update',
  DELETE: 'delete',
} as const;

export type ActionEnum = (typeof ActionEnum)[keyof typeof ActionEnum];
