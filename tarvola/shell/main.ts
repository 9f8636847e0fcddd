import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter } from '@angular/router';
import { provideMaterialDefaults } from '#web/shared/theme/material-defaults';
import { AppComponent } from './root/app.component';

bootstrapApplication(AppComponent, { providers: [provideRouter([]), provideMaterialDefaults()] }).catch(console.error);
