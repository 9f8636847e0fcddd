/*
 * Turns a collar record, its last position and some catalogue lookups into lists of labelled rows.
 * The build picked by collarBuild feeds the identity rows, the housing rows and the belt, while
 * the parameter ids that come in as inputs are looked up in the collar's own parameter data. The
 * lists are computed signals, so a changed input refreshes what reads it, and absent values fall
 * out in presentRows. A belt opens in a dialog from here, whereas drop-offs have an output for the
 * parent to handle.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { findParameterData } from '#common/parameters/find-parameter-data';
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { PositionDto } from '#common/records/events/position';
import type { DeviceItemDto } from '#common/records/items/device';
import type { BeltDto, DeviceProductionDto } from '#common/records/items/device-build';
import { collarBuild } from '../../../devices/collar-build';
import { DialogService } from '../../../dialog/dialog.service';
import { Translator } from '../../../format/translator';
import { DetailsItemComponent } from '../../details-item/details-item.component';
import { BeltDialogComponent } from '../belt-dialog/belt-dialog.component';
import { presentRows, withUnit } from '../spec-row';

/**
 * Names both the drop-off and the collar that carries it, so that a listener needs no further
 * lookup to know which pair is meant.
 */
export interface ShowDropOffEvent {
  dropOffId: number;
  collarId: number;
  type: 'external' | 'internal';
}

/**
 * Accepts numbers and numeric texts, since parameter data arrives as text: "148500000" becomes
 * "148.500 MHz". Missing, zero and non-numeric input gives undefined, which makes presentRows
 * leave the row out.
 */
function megahertz(hertz: number | string | undefined): string | undefined {
  return Number(hertz) ? `${(Number(hertz) / 1_000_000).toFixed(3)} MHz` : undefined;
}

/** The hardware facts of a collar or a trap. */
@Component({
  selector: 'quillmark-collar-specs',
  imports: [DetailsItemComponent, MatButtonModule, MatIconModule, MatTooltipModule, NgTemplateOutlet],
  templateUrl: './collar-specs.component.html',
  styleUrl: './collar-specs.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarSpecsComponent {
  readonly collar = input<(DeviceItemDto & DeviceProductionDto) | null>();
  readonly lastPosition = input<Partial<PositionDto> | null>();
  readonly deviceTypes = input<readonly Pick<DeviceTypeDto, 'id' | 'customerName'>[] | null>();
  readonly firmwareVersion = input<string>();
  readonly batteryType = input<string>();
  readonly pcbType = input<string>();
  readonly bootloaderVersion = input<string>();
  /** The catalogue's ids of the parameters that hold the beacon's frequency, and the numbers of what the collar hears. */
  readonly beaconId = input<string>();
  readonly cameraId = input<string>();
  readonly vaginalImplantId = input<string>();
  readonly mortalityImplantId = input<string>();
  readonly isInternalDropOffButtonClickable = input(false, { transform: booleanAttribute });
  readonly isExternalDropOffButtonClickable = input(false, { transform: booleanAttribute });

  readonly showDropOff = output<ShowDropOffEvent>();

  private readonly dialogService = inject(DialogService);
  /**
   * The single place where the build is chosen; the rows and the belt must read it from here so
   * that they describe the same build. It is undefined while there is no collar.
   */
  private readonly build = computed(() => collarBuild(this.collar()));

  /**
   * The type's name appears only once the list of device types has arrived and holds the collar's
   * type. Shortrange is the one row that is present even without a collar, since "None" is itself
   * a text.
   */
  protected readonly identityRows = computed(() => {
    const collar = this.collar();
    return presentRows({
      'Device Type': this.deviceTypes()?.find(({ id }) => id === collar?.deviceTypeId)?.customerName,
      'Com ID': collar?.comId,
      'Com Type': collar?.comType && Translator.comType(collar.comType),
      'Position count': collar?.deviceMetaInformation?.gpsPositionCount,
      Shortrange: this.build()?.uhfCommunication ? 'UHF' : 'None',
      Antenna: this.build()?.antenna,
      Beacon: megahertz(this.parameterData(this.beaconId())),
      'PCB Type': this.pcbType(),
      Bootloader: this.bootloaderVersion(),
      Firmware: this.firmwareVersion(),
    });
  });

  /**
   * Both entries are present even when the collar has no such drop-off; the id is then empty, and
   * that must be checked before it is used. `as const` keeps 'external' and 'internal' as literal
   * types, which ShowDropOffEvent requires.
   */
  protected readonly dropOffs = computed(
    () =>
      [
        {
          header: 'Drop Off External',
          type: 'external',
          id: this.collar()?.externalDropOffId,
          isClickable: this.isExternalDropOffButtonClickable(),
        },
        {
          header: 'Drop Off Internal',
          type: 'internal',
          id: this.collar()?.internalDropOffId,
          isClickable: this.isInternalDropOffButtonClickable(),
        },
      ] as const,
  );

  protected readonly housingRows = computed(() =>
    presentRows({ Weight: withUnit(this.build()?.weight, 'g'), HousingLabel: this.build()?.housingLabel }),
  );

  /**
   * An empty belt object counts as no belt, so a caller can test this value alone to know whether
   * there is something to show.
   */
  protected readonly belt = computed(() => {
    const belt = this.build()?.belt;
    return belt && Object.keys(belt).length > 0 ? belt : undefined;
  });

  /**
   * A voltage stored on the collar wins over the one in the last position, which is used only when
   * the collar's is null or undefined. The beacon frequency here is the collar's own field,
   * whereas the Beacon row in identityRows comes from a parameter.
   */
  protected readonly equipmentRows = computed(() => {
    const collar = this.collar();
    const position = this.lastPosition();
    return presentRows({
      'Battery Type': this.batteryType(),
      Camera: this.deviceNumber(this.cameraId()),
      'Vaginal Implant': this.deviceNumber(this.vaginalImplantId()),
      'Mortality Implant': this.deviceNumber(this.mortalityImplantId()),
      'VHF Beacon Transmitter': collar?.vhfBeaconTransmitterId,
      'Recent Altitude': withUnit(position?.altitude, 'm'),
      'Recent Temperature': withUnit(position?.temperature, '°C'),
      'Recent Beacon Voltage': withUnit(collar?.lastPositionBackupVoltage ?? position?.backupVoltage, 'V'),
      'Recent Main Voltage': withUnit(collar?.lastPositionMainVoltage ?? position?.mainVoltage, 'V'),
      'Beacon Frequency': megahertz(collar?.beaconFrequency),
    });
  });

  protected openBelt(belt: BeltDto, idDevice: number): void {
    this.dialogService.open(BeltDialogComponent, { data: { belt, idDevice } });
  }

  /**
   * Without an id there is no lookup, so a parameter whose id has not been supplied reads as
   * undefined. A collar without a parameter list is searched as an empty one.
   */
  private parameterData(id: string | undefined): string | undefined {
    return id && findParameterData(this.collar()?.parameterDataList ?? [], { id });
  }

  /** A collar that hears no such device holds a 0. */
  private deviceNumber(id: string | undefined): number {
    // Missing data becomes 0 too, so "no parameter" and "no device" look alike and presentRows
    // omits both.
    return Number(this.parameterData(id) ?? 0);
  }
}
