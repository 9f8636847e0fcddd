// The `dsAdminApi` namespace: the whole device-storage service, as administrators see it.
import { NgModule } from '@angular/core';
import { apiModule } from '../frame/api-module';
import { dsAdminPackage } from './package';

export * from './commands';
export * from './device-queries';
export * from './device-types';
export * from './devices';
export * from './firmware';
export * from './hardware';
export * from './parameters';
export * from './schedules';
export * from './species';
export { All, Items } from './holders';

export const BASE_PATH = dsAdminPackage.BASE_PATH;

@NgModule()
export class ApiModule extends apiModule(dsAdminPackage) {}
