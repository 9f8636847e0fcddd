/*
 * Declares what the device and motion pages may ask of their host application, together with the
 * injection token under which the host supplies it. The interface and the constant share one name,
 * which TypeScript allows because types and values are kept apart, so a single import serves both
 * as annotation and as token. State is mostly offered as read-only signals that follow the host,
 * while actions such as reloading or opening dialogs are plain calls.
 */
import { InjectionToken, type Signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ParameterCategoryDto, ParameterDto, SubsystemDto } from '#common/records/catalogue/parameter';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto, PositionDto } from '#common/records/events/position';
import type { ItemDtoByTarget } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { RemoteCommandModalData } from './remote-command-modal-data';

export interface CameraFormatOption {
  value: number;
  label: string;
}

/** How the device and motion pages reach the application that hosts them, without importing it. */
export interface DesktopFrontendProviderService {
  /** True only in the administration tool. */
  readonly isAdmin: boolean;
  readonly desktopVersion: string;
  readonly isDevelop: boolean;
  readonly isMac: boolean;
  readonly isMobile: boolean;

  /** Flips whenever an animal has been assigned. */
  readonly assignAnimalSignal: Signal<boolean>;
  readonly collarEntities: Signal<ItemDtoByTarget['collar'][]>;
  /**
   * Has the same element type as collarEntities, for code that works with RxJS streams instead of
   * signals.
   */
  readonly collarEntities$: Observable<ItemDtoByTarget['collar'][]>;
  readonly dropOffEntities: Signal<ItemDtoByTarget['dropOff'][]>;
  /**
   * Undefined is a legal value, so readers must cope with absent preferences.
   */
  readonly userPreferences: Signal<UserPreferencesDto | undefined>;

  readonly deviceTypes: Signal<DeviceTypeDto[]>;
  readonly parameters: Signal<ParameterDto[]>;
  readonly parameterCategories: Signal<ParameterCategoryDto[]>;
  readonly parameterSubsystems: Signal<SubsystemDto[]>;
  /**
   * Accepts a null or absent camera id, so callers need not check it first, but they must handle
   * an undefined result.
   */
  videoFormats(cameraId?: number | null): CameraFormatOption[] | undefined;
  photoFormats(cameraId?: number | null): CameraFormatOption[] | undefined;

  readDataWarning(error?: string): string | undefined;
  isWarning(text?: string): boolean;

  loadMap(): void;
  reload(): void;
  refreshCollars(): void;
  showNewEvents(): void;
  getAnimalNameByCollarId(collarId: number): string | undefined;
  treeSelectedCollars(): number[];
  treeSetSelection(ids: readonly number[]): void;
  /** Opens the table of what was downloaded from a collar within the last hours. */
  onViewData(collarId: number, dataType: DeviceDataType, hours: number): void;

  /** Changes the deployment when one is given. */
  assignAnimal(collarId: number, deployment?: DeploymentDto): void;
  openDropOffInfoModal(dropOffId: number): Promise<void>;
  /**
   * Ids are grouped under their target, so one call can ask for devices of several kinds.
   */
  openRequestDevicePermissionModal(requests: readonly { target: ItemTarget; ids: readonly number[] }[]): void;
  /**
   * To give only beforeUTC, pass undefined for afterUTC.
   */
  openMapModal(collar: { id: number }, afterUTC?: string, beforeUTC?: string): Promise<void>;
  /** Prepares commands for a handheld terminal. */
  openRemoteCommandModal(data: RemoteCommandModalData): Promise<void>;

  getMapPositions(kind: ItemTarget, request: EventRequestDto): Observable<MapPositionsDto[]>;
  /**
   * Positions may lack any field. The emitted value is untyped, so callers can rely only on
   * success or failure.
   */
  uploadPositions(positions: readonly Partial<PositionDto>[]): Observable<unknown>;
}

/**
 * The token has no default factory, so a required injection throws unless the host has registered
 * a provider. DesktopService therefore looks it up at the moment of use, not in its constructor.
 */
export const DesktopFrontendProviderService = new InjectionToken<DesktopFrontendProviderService>(
  'DesktopFrontendProviderService',
);
