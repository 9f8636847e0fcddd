/*
 * Serves the functions of an object as POST actions, with an optional JSON body as the argument,
 * and turns errors into JSON answers. A Refusal keeps its status; other errors are logged and
 * become 500.
 */
import { Hono } from 'hono';
import { Refusal, refuse } from '../cloud/refusal';

export function answerFailure(error: Error): Response {
  if (!(error instanceof Refusal)) console.error(error);
  return Response.json({ message: error.message }, { status: error instanceof Refusal ? error.status : 500 });
}

export function controlApp(control: Record<string, (argument: never) => unknown>): Hono {
  // Holds own entries only, so inherited names such as `toString` are not actions.
  const actions = new Map<string, (argument: never) => unknown>(Object.entries(control));
  return new Hono().post('/:action', async ({ req }) => {
    // Browsers name their origin, and no page has any business here.
    if (req.header('Origin')) refuse(403, 'Pages may not steer the stand-ins.');
    const action = actions.get(req.param('action')) ?? refuse(404, `There is no action '${req.param('action')}'.`);
    const body = await req.text();
    return Response.json((await Reflect.apply(action, control, body ? [JSON.parse(body)] : [])) ?? null);
  });
}
