/** A value that the cloud, a device or a stored row may leave out. */
export type Maybe<Value> = Value | null | undefined;
