/** Share roles from the fewest to the most rights. The cloud does not know `ANIMAL_READER`. */
export const RoleEnum = {
  ANIMAL_READER: 'ANIMAL_READER',
  READER: 'READER',
  DATA_MANAGER: 'DATA_MANAGER',
  DEVICE_MANAGER: 'DEVICE_MANAGER',
  OWNER: 'OWNER',
} as const;

export type RoleEnum = (typeof RoleEnum)[keyof typeof RoleEnum];
