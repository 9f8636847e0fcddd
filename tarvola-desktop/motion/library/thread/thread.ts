// The script that every worker of the motion library runs.
import { parentPort } from 'node:worker_threads';
import { jobs } from './jobs';
import { ThreadEntry } from './thread-entry';

if (parentPort) new ThreadEntry(parentPort, jobs).listen();
