// The `webApi` namespace: device lists, events, commands, forwarding and notifications.
import { NgModule } from '@angular/core';
import { apiModule } from '../frame/api-module';
import { webPackage } from './package';

export * from './account';
export * from './commands';
export * from './events';
export * from './forwarding';
export * from './items';
export * from './legacy';
export * from './marker-icon';
export { All, Events, Items } from './holders';

/**
 * Taken from the same package object as the classes and the module, so that they cannot drift
 * apart.
 */
export const BASE_PATH = webPackage.BASE_PATH;

/**
 * The body can stay empty because `apiModule` builds the base class from the package.
 */
@NgModule()
export class ApiModule extends apiModule(webPackage) {}
