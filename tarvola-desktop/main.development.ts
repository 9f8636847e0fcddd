// The main script of `npm run dev`: pages from the development server, developer tools, and data of its own.
import { AppService } from './shell/app/app.service';
import { productionConfig } from './support/config/production-config';

const config = productionConfig();
config.app.type = 'local';
config.log.sendLog = true;
config.win.devTools = true;
config.win.rendererPort = Number(process.env['TARVOLA_RENDERER_PORT']);

await AppService.boot(config);
