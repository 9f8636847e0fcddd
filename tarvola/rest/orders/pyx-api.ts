// The `pyxApi` namespace: orders and device returns.
import { NgModule } from '@angular/core';
import { apiModule } from '../frame/api-module';
import { pyxPackage } from './package';

export * from './admin-order-items';
export * from './admin-orders';
export * from './admin-returns';
export * from './admin-service';
export * from './customer';
export { All } from './holders';

/**
 * Exported so that an application can provide another base path for this package.
 */
export const BASE_PATH = pyxPackage.BASE_PATH;

/**
 * Bound to pyxPackage, as are the order classes and the token above.
 */
@NgModule()
export class ApiModule extends apiModule(pyxPackage) {}
