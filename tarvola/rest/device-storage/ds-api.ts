// The `dsApi` namespace: the device catalogue as customers read it.
import { NgModule } from '@angular/core';
import { apiModule } from '../frame/api-module';
import { dsPackage } from './package';

export * from './catalogue';
export * from './conversions';
export * from './firmware';
export * from './parameters';
export { All } from './holders';

export const BASE_PATH = dsPackage.BASE_PATH;

@NgModule()
export class ApiModule extends apiModule(dsPackage) {}
