import { inject, Injectable } from '@angular/core';
import { combineLatest, EMPTY, map, type Observable } from 'rxjs';
import type { CameraFormatDto } from '#common/records/catalogue/device-type';
import type { CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import { containing } from '#web/shared/format/containing';
import { RemoteCommandProviderService } from '../command/remote-command-provider';

export interface CameraFormatOption {
  value: number;
  label: string;
}

export function mapCameraFormatsToOptions(formats: readonly CameraFormatDto[]): CameraFormatOption[] {
  return formats.map(({ formatId, information }) => ({ value: formatId, label: information }));
}

/** The capture formats that the camera rule editor offers. */
@Injectable({ providedIn: 'root' })
export class CamerasFormatService {
  private readonly provider = inject(RemoteCommandProviderService, { optional: true });

  readonly cameras$ = (this.provider?.cameraResponse$ ?? EMPTY).pipe(map((cameras) => Object.values(cameras ?? {})));
  readonly deviceTypes$ = (this.provider?.deviceTypes$ ?? EMPTY).pipe(map((types) => types ?? []));

  readonly cameraVideoFormats$ = this.cameraFormatsByRule$('VIDEO');
  readonly cameraPhotoFormats$ = this.cameraFormatsByRule$('PICTURE');
  readonly videoFormatsOptions$ = this.cameraVideoFormats$.pipe(map(mapCameraFormatsToOptions));
  readonly photoFormatsOptions$ = this.cameraPhotoFormats$.pipe(map(mapCameraFormatsToOptions));

  /** For templates, where no collar is selected. */
  readonly videoFormatsFromDeviceType$ = this.getCameraFormatsFromDeviceType$('VIDEO');
  readonly photoFormatsFromDeviceType$ = this.getCameraFormatsFromDeviceType$('PICTURE');

  /** The formats of the selected collars' cameras. Of two with one id, that of the lower collar id is kept. */
  cameraFormatsByRule$(mode: CameraScheduleRuleType): Observable<CameraFormatDto[]> {
    return combineLatest([this.cameras$, this.deviceTypes$]).pipe(
      map(([cameras, deviceTypes]) =>
        cameras
          .map((camera) => deviceTypes.find(({ id }) => String(id) === String(camera?.deviceTypeId)))
          .flatMap((deviceType) => formatsOfMode(deviceType?.cameraFormats, mode))
          .filter((format, index, all) => all.findIndex(({ formatId }) => formatId === format.formatId) === index),
      ),
    );
  }

  getCameraFormatsFromDeviceType$(
    mode: CameraScheduleRuleType,
    nameFragment = 'Orbeth Hazel',
  ): Observable<CameraFormatOption[]> {
    const isWanted = containing(nameFragment);
    return this.deviceTypes$.pipe(
      map((deviceTypes) => deviceTypes.find(({ customerName, name }) => isWanted(customerName ?? name ?? ''))),
      map((deviceType) => mapCameraFormatsToOptions(formatsOfMode(deviceType?.cameraFormats, mode))),
    );
  }
}

function formatsOfMode(formats: CameraFormatDto[] | undefined, mode: CameraScheduleRuleType): CameraFormatDto[] {
  return (formats ?? []).filter((format) => format.cameraScheduleRuleType === mode);
}
