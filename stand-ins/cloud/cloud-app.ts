/*
 * Puts all routes of the cloud into one Hono app. A request becomes an OpenCall, is admitted with
 * or without a sign-in, and goes to its handler; then the store is saved if needed and the result
 * turned into a response. A refusal thrown on the way skips the steps after it.
 */
import { Hono } from 'hono';
import { accountRoutes } from './account/account-routes';
import { authRoutes } from './account/auth-routes';
import { filterRoutes } from './account/filter-routes';
import { accountOfToken, bearerToken } from './account/tokens';
import { catalogueRoutes } from './catalogue-routes';
import { advanceCommands } from './commands/command-progress';
import { commandRoutes } from './commands/command-routes';
import { scheduleRoutes } from './commands/schedule-routes';
import { eventRoutes } from './events/event-routes';
import { EmptyMembers } from './empty-members';
import { deploymentRoutes } from './items/deployment-routes';
import { deviceRoutes } from './items/device-routes';
import { itemRoutes } from './items/item-routes';
import { shareRoutes } from './items/share-routes';
import { Call, OpenCall, type Route } from './route';
import { esriSessionRoutes } from './services/esri-session-routes';
import { forwardingRoutes } from './services/forwarding-routes';
import { motionFileDownloadRoutes, motionFileRoutes } from './services/motion-file-routes';
import { notificationRoutes, unsubscribeRoutes } from './services/notification-routes';
import { supportRoutes } from './services/support-routes';
import type { CloudStore } from './store/cloud-store';

const openRoutes: Route<OpenCall>[] = [
  // Clients ask for the base address with HEAD to learn whether they are online.
  ['GET', '/', () => new Response('The cloud is up.')],
  ...authRoutes,
  ...unsubscribeRoutes,
  ...motionFileDownloadRoutes,
];

const signedInRoutes: Route[] = [
  ...accountRoutes,
  ...filterRoutes,
  ...catalogueRoutes,
  ...itemRoutes,
  ...deviceRoutes,
  ...shareRoutes,
  ...deploymentRoutes,
  ...eventRoutes,
  ...commandRoutes,
  ...scheduleRoutes,
  ...forwardingRoutes,
  ...esriSessionRoutes,
  ...notificationRoutes,
  ...motionFileRoutes,
  ...supportRoutes,
];

function signIn(call: OpenCall): Call {
  // The token is checked first, so a refused request moves no command on. Commands then advance
  // before the handler runs, which therefore sees their current state without any timer.
  const account = accountOfToken(call.state, bearerToken(call.request));
  advanceCommands(call.store);
  return new Call(call, account);
}

export function cloudApp(store: CloudStore, emptyMembers: EmptyMembers): Hono {
  const app = new Hono({ strict: false }).use(emptyMembers.middleware);

  // Context ties the two arguments together: routes that need an account can only be served with
  // an admit that provides one.
  function serve<Context>(routes: Route<Context>[], admit: (call: OpenCall) => Context): void {
    for (const [method, path, handle] of routes) {
      app.on(method, path, async ({ req }) => {
        // A multipart body may hold binary files, which reading as text would damage. Its handler
        // gets an empty text and has to read the form from the request.
        const isForm = req.header('Content-Type')?.startsWith('multipart/');
        const result = await handle(admit(new OpenCall(store, req, isForm ? '' : await req.text())));
        // Paths under /web/events/ are left out because queries for events are sent as POST too.
        // The path is the pattern of the route, not the requested address.
        if (method !== 'GET' && !path.startsWith('/web/events/')) store.save();
        if (result instanceof Response) return result;
        // Only undefined gives an empty body; null is sent as JSON.
        return result === undefined ? new Response(null) : Response.json(result);
      });
    }
  }

  serve(openRoutes, (call) => call);
  serve(signedInRoutes, signIn);
  return app;
}
