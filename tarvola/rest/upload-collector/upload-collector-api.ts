// The `uploadCollectorApi` namespace: uploads of wildlife events.
import { NgModule } from '@angular/core';
import { apiModule } from '../frame/api-module';
import { uploadCollectorPackage } from './package';

export * from './wildlife-event-upload';
export { All } from './holders';

/**
 * Read from the package object, so the namespace cannot disagree with it about the path.
 */
export const BASE_PATH = uploadCollectorPackage.BASE_PATH;

/**
 * Takes the same package object as WildlifeEventUpload does.
 */
@NgModule()
export class ApiModule extends apiModule(uploadCollectorPackage) {}
