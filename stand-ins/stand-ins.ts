import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import { getRequestListener, type HttpBindings } from '@hono/node-server';
import { Hono } from 'hono';
import { except } from 'hono/combine';
import { cors } from 'hono/cors';
import { cloudApp } from './cloud/cloud-app';
import { EmptyMembers } from './cloud/empty-members';
import { CloudStore } from './cloud/store/cloud-store';
import { type Control, createControl } from './control/control';
import { answerFailure, controlApp } from './control/control-app';
import { Traffic } from './control/traffic';
import { loadProject } from './demo/project/load-project';
import type { ProjectName } from './demo/project/project-sizes';
import { identityApp } from './identity/identity-app';
import { PROTOCOL_PATH } from './identity/realm';
import { ARCGIS_PATH } from './maps/arcgis/accounts';
import { arcGisApp } from './maps/arcgis/arcgis-app';
import { mapsApp } from './maps/maps-app';
import { UpdateFeed } from './updates/update-feed';

export interface StandInOptions {
  /** What a new cloud starts with. Default: "small". */
  project?: ProjectName;
  /** Where the cloud keeps its state. Without one it is forgotten at the end. */
  folder?: string;
  /** Default: a free one. */
  port?: number;
  /** Default: true. */
  recordRequests?: boolean;
}

function createApp(
  store: CloudStore,
  traffic: Traffic,
  control: Control,
  feed: UpdateFeed,
  emptyMembers: EmptyMembers,
) {
  return new Hono<{ Bindings: HttpBindings }>({ strict: false })
    .route('/control', controlApp(control))
    .use(except(`${PROTOCOL_PATH}/*`, cors({ origin: (origin) => origin, credentials: true, maxAge: 600 })))
    .use(traffic.middleware)
    .route('/', identityApp(store))
    .route('/maps', mapsApp())
    .route('/updates', feed.app)
    .route(ARCGIS_PATH, arcGisApp(store))
    .route('/', cloudApp(store, emptyMembers))
    .notFound(({ req }) => Response.json({ message: `There is no route ${req.method} ${req.path}.` }, { status: 404 }))
    .onError(answerFailure);
}

/** The cloud, the identity server and the map services, all on one port of the loopback interface. */
export class StandIns {
  readonly store: CloudStore;
  readonly control: Control;
  private readonly server: Server;
  private port: number;

  private constructor({ project = 'small', folder, port = 0, recordRequests = true }: StandInOptions) {
    const traffic = new Traffic(recordRequests);
    const feed = new UpdateFeed();
    const emptyMembers = new EmptyMembers();
    this.port = port;
    this.store = new CloudStore(folder);
    this.control = createControl(this.store, traffic, feed, emptyMembers);
    if (this.store.isNew) loadProject(this.store, project);
    const { fetch } = createApp(this.store, traffic, this.control, feed, emptyMembers);
    this.server = createServer(getRequestListener(fetch, { overrideGlobalObjects: false }));
    // An idle connection that the server closes can fail the request that a client is just sending over it.
    this.server.keepAliveTimeout = 0;
  }

  static async start(options: StandInOptions = {}): Promise<StandIns> {
    const standIns = new StandIns(options);
    await standIns.resume();
    return standIns;
  }

  /** Without a closing slash. */
  get url(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  /** Closes the port and every connection, as if the network were gone. */
  async pause(): Promise<void> {
    if (!this.server.listening) return;
    const closed = once(this.server.close(), 'close');
    this.server.closeAllConnections();
    await closed;
  }

  /** Listens again, on the same port and with the same state. */
  async resume(): Promise<void> {
    if (this.server.listening) return;
    await once(this.server.listen(this.port, '127.0.0.1'), 'listening');
    const address = this.server.address();
    if (typeof address === 'object' && address) this.port = address.port;
  }

  async stop(): Promise<void> {
    await this.pause();
    this.control.clearFaults();
    this.store.close();
  }
}
