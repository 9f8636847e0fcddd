// The `dataMoveApi` namespace: the production service that files schedules and test results.
import { NgModule } from '@angular/core';
import { apiModule } from '../frame/api-module';
import { dataMovePackage } from './package';

export * from './production-files';
export { All } from './holders';

export const BASE_PATH = dataMovePackage.BASE_PATH;

@NgModule()
export class ApiModule extends apiModule(dataMovePackage) {}
