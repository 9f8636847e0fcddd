import { environment } from '#web/core/environment/environment';
import { prepareForHost } from './prepare-for-host';

prepareForHost(environment);

// Loaded only now, so that every module of the application finds the bridges in place.
import('./bootstrap').catch(console.error);
