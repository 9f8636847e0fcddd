/*
 * Joins the cameras and device types from the optional command provider into streams of capture
 * formats, one for each mode. Formats come either from the device types of the selected cameras or
 * from a device type found by name. A result of undefined means that no device type was matched,
 * whereas an empty list means that the type has no formats of that mode. The rule check depends on
 * that distinction.
 */
import { inject, Injectable } from '@angular/core';
import { combineLatest, EMPTY, map, type Observable } from 'rxjs';
import type { CameraFormatDto } from '#common/records/catalogue/device-type';
import type { CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import { containing } from '#web/shared/format/containing';
import type { DraftCameraRule } from '../model/rule-map';
import { RemoteCommandProviderService } from '../command/remote-command-provider';

export interface CameraFormatOption {
  value: number;
  label: string;
}

export function mapCameraFormatsToOptions(formats: readonly CameraFormatDto[]): CameraFormatOption[] {
  return formats.map(({ formatId, information }) => ({ value: formatId, label: information }));
}

/** Whether the cameras have the rule's format. Of cameras that are not known there are no formats, and any may be right. */
export function hasFormatOf(
  { cameraFormatId }: DraftCameraRule,
  formats: readonly CameraFormatOption[] | null | undefined,
): boolean {
  // A rule without a format passes too. An empty list is not the same as a missing one: it refuses
  // a rule that names a format.
  return !formats || cameraFormatId == null || formats.some(({ value }) => value === cameraFormatId);
}

/** The capture formats that the camera rule editor offers; nothing where the cameras are not known. */
@Injectable({ providedIn: 'root' })
export class CamerasFormatService {
  /**
   * Without a provider the streams below complete without emitting a value, not even undefined.
   */
  private readonly provider = inject(RemoteCommandProviderService, { optional: true });

  /**
   * This and the device types must be declared before the format streams, whose initializers read
   * both at once. Object.values lists integer keys in ascending order, which decides the order in
   * which duplicates are met.
   */
  readonly cameras$ = (this.provider?.cameraResponse$ ?? EMPTY).pipe(map((cameras) => Object.values(cameras ?? {})));
  readonly deviceTypes$ = (this.provider?.deviceTypes$ ?? EMPTY).pipe(map((types) => types ?? []));

  readonly cameraVideoFormats$ = this.cameraFormatsByRule$('VIDEO');
  readonly cameraPhotoFormats$ = this.cameraFormatsByRule$('PICTURE');
  readonly videoFormatsOptions$ = this.cameraVideoFormats$.pipe(
    map((formats) => formats && mapCameraFormatsToOptions(formats)),
  );
  readonly photoFormatsOptions$ = this.cameraPhotoFormats$.pipe(
    map((formats) => formats && mapCameraFormatsToOptions(formats)),
  );

  /** For templates, where no collar is selected. */
  readonly videoFormatsFromDeviceType$ = this.getCameraFormatsFromDeviceType$('VIDEO');
  readonly photoFormatsFromDeviceType$ = this.getCameraFormatsFromDeviceType$('PICTURE');

  /** The formats of the selected collars' cameras. Of two with one id, that of the lower collar id is kept. */
  cameraFormatsByRule$(mode: CameraScheduleRuleType): Observable<CameraFormatDto[] | undefined> {
    return combineLatest([this.cameras$, this.deviceTypes$]).pipe(
      map(([cameras, deviceTypes]) => {
        // Ids are compared as strings, so 7 matches "7". The empty array makes flatMap drop a
        // camera whose type is not found.
        const known = cameras.flatMap(
          (camera) => deviceTypes.find(({ id }) => String(id) === String(camera?.deviceTypeId)) ?? [],
        );
        if (known.length === 0) return undefined;
        // Keeps a format only at the first index of its id: ids 3, 5, 3 leave the first 3 and the
        // 5.
        return known
          .flatMap(({ cameraFormats }) => formatsOfMode(cameraFormats, mode))
          .filter((format, index, all) => all.findIndex(({ formatId }) => formatId === format.formatId) === index);
      }),
    );
  }

  getCameraFormatsFromDeviceType$(
    mode: CameraScheduleRuleType,
    nameFragment = 'Orbeth Hazel',
  ): Observable<CameraFormatOption[] | undefined> {
    // The customer name is tested in place of the plain name unless it is null or undefined, and
    // the first type that matches wins.
    const isWanted = containing(nameFragment);
    return this.deviceTypes$.pipe(
      map((deviceTypes) => deviceTypes.find(({ customerName, name }) => isWanted(customerName ?? name ?? ''))),
      map((deviceType) => deviceType && mapCameraFormatsToOptions(formatsOfMode(deviceType.cameraFormats, mode))),
    );
  }
}

function formatsOfMode(formats: CameraFormatDto[] | undefined, mode: CameraScheduleRuleType): CameraFormatDto[] {
  return (formats ?? []).filter((format) => format.cameraScheduleRuleType === mode);
}
