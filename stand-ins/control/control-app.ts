import { Hono } from 'hono';
import { refuse } from '../cloud/refusal';
import type { Control } from './control';

export function controlApp(control: Control): Hono {
  const actions = new Map<string, (argument: never) => unknown>(Object.entries(control));
  return new Hono().post('/:action', async ({ req }) => {
    // Browsers name their origin, and no page has any business here.
    if (req.header('Origin')) refuse(403, 'Pages may not steer the stand-ins.');
    const action = actions.get(req.param('action')) ?? refuse(404, `There is no action '${req.param('action')}'.`);
    const body = await req.text();
    return Response.json(Reflect.apply(action, control, body ? [JSON.parse(body)] : []) ?? null);
  });
}
