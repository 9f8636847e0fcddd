import type { DriverResult } from '../contract/driver-result';

/** Runs a call that has to succeed. */
export async function dataOf<Data>({ call }: { call(): Promise<DriverResult<Data>> }): Promise<Data> {
  const result = await call();
  if (result.failed) throw new Error(`The call failed: ${JSON.stringify(result.error)}`);
  return result.data;
}
