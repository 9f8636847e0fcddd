import { firmwareQueries } from '#desktop/database/queries/firmware-queries';
import { accessQueries } from './queries/access-queries';
import { catalogueQueries } from './queries/catalogue-queries';
import { deviceQueries } from './queries/device-queries';
import { parameterQueries } from './queries/parameter-queries';
import { valueQueries } from './queries/value-queries';

/** What the catalogue and the user's own records know about a device. */
export const QueryHardware = {
  ...catalogueQueries,
  ...firmwareQueries,
  ...deviceQueries,
  ...parameterQueries,
  ...valueQueries,
  ...accessQueries,
};
