import { defineSchema } from './define-schema';
import { apiKeys, auth, storedFilter, user } from './tables/account';
import { app, onApp, onSharedApp, sharedApp } from './tables/app';
import { command } from './tables/command';
import { connection, connectionCall, onConnection, onConnectionCall } from './tables/connection';
import { deadReckoning, onDeadReckoning, sharedDeadReckoning } from './tables/dead-reckoning';
import { event, mapPosition, sharedEvent } from './tables/event';
import { esri, esriIdentity, movebank, notification } from './tables/forwarding';
import { deployment, item, share, sharedItem } from './tables/item';
import { motion, sharedMotion } from './tables/motion';
import { parameter } from './tables/parameter';
import { terminalConnection } from './tables/terminal';

/** The channels that the application has in common with the maker's other tools. */
export const sharedApi = defineSchema(
  {
    connection,
    connectionCall,
    terminalConnection,
    app: sharedApp,
    event: sharedEvent,
    motion: sharedMotion,
    item: sharedItem,
    deadReckoning: sharedDeadReckoning,
  },
  { connection: onConnection, connectionCall: onConnectionCall, app: onSharedApp, deadReckoning: onDeadReckoning },
);

/**
 * Every channel between the pages and the shell. The pages tell events from requests by the name alone: an event's
 * begins with "on", and a request's never does.
 */
export const tarvolaApi = defineSchema(
  {
    command,
    parameter,
    connection,
    connectionCall,
    terminalConnection,
    auth,
    app,
    item,
    share,
    deployment,
    event,
    mapPosition,
    user,
    movebank,
    notification,
    motion,
    esri,
    esriIdentity,
    storedFilter,
    deadReckoning,
    apiKeys,
  },
  { connection: onConnection, connectionCall: onConnectionCall, app: onApp, deadReckoning: onDeadReckoning },
  [
    'command',
    'connection',
    'connectionCall',
    'terminalConnection',
    'parameter',
    'auth',
    'app',
    'item',
    'share',
    'deployment',
    'event',
    'mapPosition',
    'user',
    'movebank',
    'esri',
    'esriIdentity',
    'notification',
    'motion',
    'storedFilter',
    'deadReckoning',
    'apiKeys',
  ],
);
