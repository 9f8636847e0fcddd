/*
 * Derives from one device connection and the provider's catalogue the facts that both tabs share.
 * The signals that read the deviceConnection input follow it when it changes. Subclasses build on
 * the protected members: the configuration tab, for one, narrows the catalogue to
 * availableParameters.
 */
import { computed, Directive, inject, input, model } from '@angular/core';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { RemoteSchedulesDto } from '#common/records/schedules/command';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { findParameter } from '#web/parameters/display/well-known-parameters';
import { withBeaconBand } from '#web/parameters/view/beacon-band';
import { isGsm, permanentEndDate } from '#web/remote-commands/command/permanent-end';
import { FencePositions } from '#web/remote-commands/dialog/fence-positions';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';

/** What the Telemetry and Configuration tabs both tell the parameter and schedule views about their device. */
@Directive()
export abstract class DeviceTab {
  readonly deviceConnection = input.required<DeviceConnection>();
  readonly showPreview = model(true);

  protected readonly provider = inject(DesktopFrontendProviderService);
  protected readonly schedules = inject(ScheduleServices);
  /**
   * Created here and not injected, so each tab has positions of its own.
   */
  protected readonly positions = new FencePositions();

  /**
   * A signal of its own, so that a fresh connection object for the same device ends here: the id
   * is equal, and collarIds keeps its array instead of waking everything that reads it.
   */
  private readonly deviceId = computed(() => this.deviceConnection().deviceId);
  protected readonly collarIds = computed(() => [this.deviceId()]);
  protected readonly isCollar = computed(() => this.deviceConnection().deviceItem === 'collar');
  protected readonly catalogue = computed(() => this.provider.parameters() ?? []);
  protected readonly availableParameters = computed(() => {
    const { device, deviceType } = this.deviceConnection();
    // The device goes in as a list of one, and may be undefined in it.
    return withBeaconBand(deviceType?.availableParameters ?? [], [device], this.catalogue());
  });
  protected readonly presetPatternParameter = computed(() => findParameter(this.catalogue(), 'presetPattern'));
  protected readonly permanentEndDate = computed(() => permanentEndDate(isGsm(this.deviceConnection().device)));
  protected readonly videoFormats = computed(() => this.provider.videoFormats(this.deviceConnection().cameraId));
  protected readonly photoFormats = computed(() => this.provider.photoFormats(this.deviceConnection().cameraId));
  /**
   * Maps each writeable type to the devices that take it, here just this one: device 11 with GPS
   * and VHF gives GPS: [11] and VHF: [11]. Without writeable schedules the object is empty.
   */
  protected readonly scheduleResponse = computed((): RemoteSchedulesDto =>
    Object.fromEntries((this.deviceConnection().writeableSchedules ?? []).map((type) => [type, this.collarIds()])),
  );
}
