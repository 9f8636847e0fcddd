import { AppService } from './shell/app/app.service';
import { productionConfig } from './support/config/production-config';

await AppService.boot(productionConfig());
