import { connectToShell, publish } from '#desktop/platform/page/connect';
import { fetchEndpoint } from './fetch-endpoint';

publish('fetchEndpoint', fetchEndpoint);
connectToShell().handle('fetch', fetchEndpoint.fetch);
