import { bootstrapApplication } from '@angular/platform-browser';
import { environment } from '#web/core/environment/environment';
import { appConfig } from './app.config';
import { prepareForHost } from './prepare-for-host';
import { AppComponent } from './root/app.component';

prepareForHost(environment);
bootstrapApplication(AppComponent, appConfig).catch(console.error);
