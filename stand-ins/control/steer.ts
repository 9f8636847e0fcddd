import type { Control } from './control';

export async function postAction<Result>(url: string, action: string, argument: unknown): Promise<Result> {
  const response = await fetch(`${url}/control/${action}`, { method: 'POST', body: JSON.stringify(argument) });
  const text = await response.text();
  if (!response.ok) throw new Error(`${action} failed: ${text}`);
  return JSON.parse(text);
}

/** Runs a control action of the stand-ins at an address, whichever process they are in. */
export function steer<Action extends keyof Control>(
  url: string,
  action: Action,
  ...[argument]: Parameters<Control[Action]>
): Promise<ReturnType<Control[Action]>> {
  return postAction(url, action, argument);
}
