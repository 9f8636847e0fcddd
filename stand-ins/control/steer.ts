import type { Control } from './control';

/** Runs a control action of the stand-ins at an address, whichever process they are in. */
export async function steer<Action extends keyof Control>(
  url: string,
  action: Action,
  ...[argument]: Parameters<Control[Action]>
): Promise<ReturnType<Control[Action]>> {
  const response = await fetch(`${url}/control/${action}`, { method: 'POST', body: JSON.stringify(argument) });
  const text = await response.text();
  if (!response.ok) throw new Error(`${action} failed: ${text}`);
  return JSON.parse(text);
}
