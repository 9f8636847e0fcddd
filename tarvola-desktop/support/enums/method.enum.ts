import type { ActionEnum } from './action.enum';

/** HTTP methods of cloud requests. */
export const MethodEnum = {
  GET: 'get',
  DELETE: 'delete',
  POST: 'post',
  PUT: 'put',
  PATCH: 'patch',
} as const;

export type MethodEnum = (typeof MethodEnum)[keyof typeof MethodEnum];

const methods: Record<ActionEnum | MethodEnum, MethodEnum> = {
  get: 'get',
  getAll: 'get',
  getByAnimal: 'get',
  getByCollar: 'get',
  countByAnimal: 'get',
  countByCollar: 'get',
  add: 'post',
  post: 'post',
  update: 'put',
  put: 'put',
  patch: 'patch',
  delete: 'delete',
};

/** The HTTP method that an action is sent with; a method stays itself. */
export const toMethod = (word: ActionEnum | MethodEnum): MethodEnum => methods[word];
