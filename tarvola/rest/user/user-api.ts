// The `userApi` namespace: the signed-in user's items, shares, deployments and account.
import { NgModule } from '@angular/core';
import { apiModule } from '../frame/api-module';
import { userPackage } from './package';

export * from './account';
export * from './deployments';
export * from './items';
export * from './maps';
export { All, Items } from './holders';

export const BASE_PATH = userPackage.BASE_PATH;

@NgModule()
export class ApiModule extends apiModule(userPackage) {}
