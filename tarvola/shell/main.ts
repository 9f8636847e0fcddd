/*
 * Prepares the environment and the document before the application starts, and writes a failed
 * start to the console.
 */
import { bootstrapApplication } from '@angular/platform-browser';
import { environment } from '#web/core/environment/environment';
import { takeDecimalCommas } from '#web/shared/forms/decimal-comma';
import { appConfig } from './app.config';
import { prepareForHost } from './prepare-for-host';
import { AppComponent } from './root/app.component';

prepareForHost(environment);
takeDecimalCommas(document);
bootstrapApplication(AppComponent, appConfig).catch(console.error);
