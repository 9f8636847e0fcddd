export interface UserDto {
  /** Absent for a user known only as the address of a share. */
  id?: number;
  email: string;
  name?: string;
  firstName?: string;
  lastName?: string;
  phone?: string;
  organisation?: string;
  newsletter?: boolean;
  /** The account is exempt from the limits on notification addresses for each device. */
  ignoreNotificationLimit?: boolean;
  addressList?: string[];
}

/** What is selected in the item tree. */
export interface UserSelectionDto {
  selectedTreeviewNodes?: number[] | null;
  selectedTreeviewTab?: string | null;
  selectedCollarGroupId?: number | null;
  selectedAnimalGroupId?: number | null;
}
