/*
 * Converts animals and collars between the cached form and the dashboard's, in both directions, so
 * that light dashboard records can fill the cache and cached items can be listed on the dashboard.
 * An animal keeps its last position as a nested object, whereas a collar has it in flat fields.
 */
import type { AnimalDto } from '#common/records/items/animal';
import type { AnimalDashboardDto, CollarDashboardDto } from '#common/records/items/dashboard';
import type { CollarDto } from '#common/records/items/device';
import { recentDeployment } from '../deployments/deployment-dates';

// The dashboard's records and the cached items name a few things differently; the other fields pass as they are.

export function toDashboardAnimal({ colorRgbCode, lastPosition, ...animal }: AnimalDto): AnimalDashboardDto {
  return {
    ...animal,
    color: colorRgbCode,
    lastPosMainV: lastPosition?.mainVoltage,
    lastPosAcqTime: lastPosition?.acquisitionTime,
    lastPosMortStatus: lastPosition?.mortalityStatus,
  };
}

export function fromDashboardAnimal(record: AnimalDashboardDto): AnimalDto {
  const { color, lastPosMainV, lastPosAcqTime, lastPosMortStatus, ...animal } = record;
  const lastPosition = {
    mainVoltage: lastPosMainV,
    acquisitionTime: lastPosAcqTime,
    mortalityStatus: lastPosMortStatus,
  };
  // Compares with null, so a voltage of 0 still counts as a value. When all three are missing, no
  // position is made up.
  const hasPosition = Object.values(lastPosition).some((value) => value != null);
  // The record names no device for its position, so the id comes from a deployment, or is 0
  // without one.
  const idDevice = recentDeployment(animal.deployments)?.collarId ?? 0;
  return { ...animal, colorRgbCode: color, ...(hasPosition && { lastPosition: { idDevice, ...lastPosition } }) };
}

/**
 * The cached names stay in the result beside the dashboard's, unlike for animals.
 */
export function toDashboardCollar(collar: CollarDto): CollarDashboardDto {
  return {
    ...collar,
    color: collar.colorRgbCode,
    lastPosMainV: collar.lastPositionMainVoltage,
    lastPosAcqTime: collar.lastPositionAcquisitionTime,
    lastPosMortStatus: collar.lastPositionMortalityStatus,
    deviceType: collar.deviceTypeCustomerName,
  };
}

export function fromDashboardCollar(record: CollarDashboardDto): CollarDto {
  const { color, lastPosMainV, lastPosAcqTime, lastPosMortStatus, deviceType, ...collar } = record;
  // The renamed values come last and so win over fields of the same name that the record still
  // carries.
  return {
    ...collar,
    colorRgbCode: color,
    lastPositionMainVoltage: lastPosMainV,
    lastPositionAcquisitionTime: lastPosAcqTime,
    lastPositionMortalityStatus: lastPosMortStatus,
    deviceTypeCustomerName: deviceType,
  };
}
