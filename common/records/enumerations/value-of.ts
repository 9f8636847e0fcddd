/** The union of an enumeration's values, so that plain texts from the wire stay assignable. */
export type ValueOf<Enumeration> = Enumeration[keyof Enumeration];
