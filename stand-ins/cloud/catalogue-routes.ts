/*
 * Serves the catalogue of devices, firmware, parameters and species, which is the same for every
 * account. The lists are constants of the demo data and answered whole; only the version of the
 * parameter list comes from the state.
 */
import { deviceClasses, deviceTypes } from '../demo/catalogue/device-types';
import {
  bootloaderVersions,
  firmwareClasses,
  firmwareImage,
  firmwareVersions,
  pcbTypes,
} from '../demo/catalogue/firmware';
import { parameterCategories, parameters, subsystems } from '../demo/catalogue/parameters';
import { species } from '../demo/catalogue/species';
import { refuse } from './refusal';
import type { Call, Route } from './route';

/**
 * Each key is the path below /device-storage/, so 'customer/parameters' answers GET
 * /device-storage/customer/parameters. Every request gets the same array, so no handler may change
 * it.
 */
const lists = {
  'device-classes': deviceClasses,
  'device-types': deviceTypes,
  subsystems,
  'customer/parameters': parameters,
  'parameter-categories': parameterCategories,
  'firmware-classes': firmwareClasses,
  'firmware-versions/customer': firmwareVersions,
  'bootloader-versions/customer': bootloaderVersions,
  'pcb-types': pcbTypes,
  'animal-species-customers': species,
};

function firmwareByIds(call: Call) {
  const ids = call.list<string>();
  // The answer follows the order of the catalogue, not of the request; unknown ids are left out
  // and repeated ones count once.
  return firmwareVersions.filter(({ id }) => ids.includes(id));
}

function downloadImage(call: Call): Response {
  const version = firmwareVersions.find(({ id }) => id === call.param('id'));
  // An unknown version and one not released to customers get the same 404.
  if (!version?.releaseForCustomer) refuse(404, 'There is no image of this firmware version.');
  return new Response(firmwareImage(version.version), { headers: { 'Content-Type': 'application/octet-stream' } });
}

export const catalogueRoutes: Route[] = [
  ...Object.entries(lists).map(([path, list]): Route => ['GET', `/device-storage/${path}`, () => list]),
  ['GET', '/device-storage/parameter-list-version', ({ state }) => state.parameterListVersion],
  ['POST', '/device-storage/firmware-versions/customer/get-by-ids', firmwareByIds],
  ['GET', '/device-storage/firmware-versions/:id/customer/download-binary', downloadImage],
];
