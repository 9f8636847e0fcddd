import type { ParameterValueType, UserAccess } from '../enumerations/catalogue';
import type { CatalogueEntryDto } from './catalogue-entry';
import type { Version } from './firmware';

/** Limits on the raw value of a parameter. */
export interface ValidValueRange {
  min?: number;
  max?: number;
  list?: number[];
  /** One range for each byte, joined by ";". The last one is for byte 0; of a beacon pattern, the first. */
  bytewise?: string;
}

export interface ParameterDto extends CatalogueEntryDto {
  subsystemId: string;
  subsystemIdentifier?: number;
  categoryId?: string;
  subcategory?: string;
  orderInSubcategory?: number;
  description?: string;
  parameterType?: string;
  value?: ParameterValueType;
  /** Bytes. */
  length?: number;
  /** A display value is (raw + `offset`) × `factor`. */
  offset?: number;
  factor?: number;
  unit?: string;
  validValueRange?: ValidValueRange;
  enumCoding?: Record<string, string>;
  flagCoding?: object;
  coding?: string;
  write?: boolean;
  isAvailableAsUserParameter?: boolean;
  obsolete?: boolean;
  advanced?: boolean;
  isDeleted?: boolean;
}

export interface SubsystemDto extends CatalogueEntryDto {
  parameterIds?: string[];
}

export interface ParameterCategoryDto {
  id: string;
  name: string;
  order?: number;
  subcategories?: string[];
  isDeleted?: boolean;
}

/** How one device type uses one parameter. */
export interface ParameterConfigDto {
  parameterId: string;
  userAccess?: UserAccess;
  /** Takes the place of the parameter's own range. */
  validValueRange?: ValidValueRange;
  minFirmwareVersion?: Version;
  minPcbTypeId?: string;
  defaultValue?: string;
  parsedMin?: string;
  parsedMax?: string;
  parsedList?: string[];
  note?: string;
  isDeleted?: boolean;
}

/** One value of one parameter. A device can hold a factory value and a user value; the user value wins. */
export interface ParameterDataEntry {
  parameterId: string;
  /** The display value; absent when the parameter is not set. */
  data?: string;
  isUserData?: boolean;
}
