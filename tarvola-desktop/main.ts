import { Platform } from './platform/platform';
import { productionConfig } from './support/config/production-config';

// The browser takes about as long to start as the rest of the program to load.
await Platform.app.prepare();
const { AppService } = await import('./shell/app/app.service');
await AppService.boot(productionConfig());
