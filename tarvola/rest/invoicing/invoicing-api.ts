// The `invoicingApi` namespace: the back office's invoicing interface.
import { NgModule } from '@angular/core';
import { apiModule } from '../frame/api-module';
import { invoicingPackage } from './package';

export * from './invoicing';
export { All } from './holders';

export const BASE_PATH = invoicingPackage.BASE_PATH;

@NgModule()
export class ApiModule extends apiModule(invoicingPackage) {}
