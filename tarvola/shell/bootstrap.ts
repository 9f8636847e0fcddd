/*
 * Starts the root component with the application's providers; a failed start is logged.
 */
import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from './app.config';
import { AppComponent } from './root/app.component';

bootstrapApplication(AppComponent, appConfig).catch(console.error);
