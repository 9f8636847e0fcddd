/** A catalogue record that the cloud knows by `id` and that devices report by `identifier`. */
export interface CatalogueEntryDto {
  id: string;
  name: string;
  identifier: number;
}
