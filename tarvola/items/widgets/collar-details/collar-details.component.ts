/*
 * Prepares the values that the template shows for one collar and passes on what the user asks for.
 * The parent feeds in the collar with its account, deployment, position and view flags, and
 * computed signals turn these into a route, group labels and two lists of rows. Nothing is fetched
 * here, so with OnPush the card changes when an input signal does. Movebank actions leave through
 * outputs and leave the account to the parent, while editing goes straight to the item service.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatSlideToggleModule } from '@angular/material/slide-toggle';
import { MatTooltipModule } from '@angular/material/tooltip';
import { RouterLink } from '@angular/router';
import type { MovebankAccountDto } from '#common/records/account/forwarding';
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { PositionDto } from '#common/records/events/position';
import type { AnimalSpeciesDto } from '#common/records/items/animal';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { CollarDto } from '#common/records/items/device';
import type { GroupDto } from '#common/records/items/item';
import { DetailsItemComponent } from '#web/shared/components/details-item/details-item.component';
import { presentRows, withUnit } from '#web/shared/components/device-specs/spec-row';
import { Translator } from '#web/shared/format/translator';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { ItemService } from '../../item/item.service';
import { always, distanceText, frequencyText, lastPositionOf, recentPositionText } from '../detail-texts';
import { DetailsRowsComponent } from '../details-rows/details-rows.component';

/** The body of the card that describes a collar. */
@Component({
  selector: 'quillmark-collar-details',
  imports: [
    DetailsItemComponent,
    DetailsRowsComponent,
    MatButtonModule,
    MatIconModule,
    MatSlideToggleModule,
    MatTooltipModule,
    RouterLink,
  ],
  templateUrl: './collar-details.component.html',
  styleUrl: './collar-details.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarDetailsComponent {
  /**
   * Stays undefined until the parent has a collar; both row lists are then empty and the edit
   * action does nothing.
   */
  readonly collar = input<CollarDto>();
  readonly collarGroups = input<readonly GroupDto[]>();
  readonly movebankAccount = input<MovebankAccountDto>();
  /**
   * The list is searched by the collar's deviceTypeId, and a type that is not in it simply yields
   * no device type name.
   */
  readonly deviceTypes = input<readonly Pick<DeviceTypeDto, 'id' | 'customerName'>[]>();
  readonly currentDeployment = input<DeploymentDto>();
  readonly animalLastPosition = input<PositionDto>();
  readonly animalSpecie = input<AnimalSpeciesDto>();
  /**
   * The booleanAttribute transform lets a parent write the bare attribute, which arrives as an
   * empty string and counts as true.
   */
  readonly showMore = input(false, { transform: booleanAttribute });
  readonly showExtraInfo = input(false, { transform: booleanAttribute });
  readonly inMobileView = input(false, { transform: booleanAttribute });
  readonly showLink = input(false, { transform: booleanAttribute });

  readonly toggleMovebankDevice = output<{ id: number; isInMovebank: boolean }>();
  readonly syncCollarWithMovebankClicked = output<{ id: number }>();

  private readonly itemService = inject(ItemService);
  /**
   * Com Type and the whole of figureRows hang on this, so a phone gets them even without
   * showExtraInfo.
   */
  private readonly showsFigures = computed(() => this.inMobileView() || this.showExtraInfo());

  protected readonly route = computed(() => ItemTypeHelper.toRoute('collar', this.collar()?.id));

  /**
   * Needs an account with a non-empty Movebank user name, and a role on the collar other than
   * READER.
   */
  protected readonly canSyncWithMovebank = computed(
    () => this.collar()?.role !== 'READER' && Boolean(this.movebankAccount()?.movebankUsername),
  );

  /**
   * True when the account's device list has an entry for this collar with forwardData set. An
   * entry with forwardData off counts as not forwarded, and a missing account as an empty list.
   */
  protected readonly isMovebankSyncEnabled = computed(() => {
    const devices = this.movebankAccount()?.deviceList ?? [];
    return devices.some(({ idDevice, forwardData }) => forwardData && idDevice === this.collar()?.id);
  });

  /**
   * The full name becomes the hover text where trimming to 15 changed it; otherwise the hover text
   * is empty, as it would just repeat the label. A group without a name is treated as an empty
   * string.
   */
  protected readonly groups = computed(() =>
    (this.collarGroups() ?? []).map(({ name = '' }) => {
      const text = Translator.trimString(name, 15);
      return { text, hoverText: text === name ? '' : name };
    }),
  );

  /**
   * The keys are the row headers. A condition that fails puts false where the text would be, so
   * the row counts as having no value. Wrapping a text in always keeps its row even when the
   * collar has nothing to show there, as with the name and Com ID.
   */
  protected readonly identityRows = computed(() => {
    const collar = this.collar();
    if (!collar) return [];
    // Becomes false outside the mobile view, which also switches off the Assigned Animal row below
    // without a second test.
    const deployment = this.inMobileView() && this.currentDeployment();
    const deviceType = this.deviceTypes()?.find(({ id }) => id === collar.deviceTypeId);
    return presentRows({
      'Collar Name': this.showMore() && always(collar.name),
      'Device Type': this.showExtraInfo() && deviceType?.customerName,
      Frequency: this.showExtraInfo() && frequencyText(collar.beaconFrequency),
      'Com ID': this.inMobileView() && always(collar.comId),
      'Com Type': this.showsFigures() && Translator.comType(collar.comType),
      'Assigned Animal':
        deployment && `${deployment.animalName ?? ''} - Deployd: ${Translator.deploymentDateRange(deployment)}`,
      'Personal Notes': Translator.trimString(collar.label, 40),
      Description: Translator.trimString(collar.description, 40),
    });
  });

  /**
   * Outside the mobile view three rows remain possible: position count, last reception and main
   * voltage. The others are tied to isPhone.
   */
  protected readonly figureRows = computed(() => {
    const collar = this.collar();
    if (!collar || !this.showsFigures()) return [];
    // The animal's position wins over the one in the collar record. The fallback has no altitude
    // or temperature, so those two rows can have a value only when animalLastPosition is given.
    const position = this.animalLastPosition() ?? lastPositionOf(collar);
    const isPhone = this.inMobileView();
    return presentRows({
      'Position Count': collar.positionCount,
      'Recent Position LAT/LON': isPhone && recentPositionText(position),
      'Distance to last Position': isPhone && distanceText(collar.distanceLastPosition),
      Status: isPhone && always(Translator.mortalityStatusShort(position.mortalityStatus)),
      'Last Reception [UTC]': Translator.utcDate(collar.lastReception),
      'Recent Altitude': isPhone && withUnit(position.altitude, 'm'),
      'Recent Temperature': isPhone && withUnit(position.temperature, '°C'),
      'Recent Beacon Voltage': isPhone && withUnit(position.backupVoltage, 'V'),
      'Recent Main Voltage': withUnit(position.mainVoltage, 'V'),
    });
  });

  /**
   * Opens the editor for the collar on display, despite the name, and does nothing while there is
   * none.
   */
  openCreateCollarModal(): void {
    const collar = this.collar();
    // Not through an output: the window's width may replace this card while the dialog is open.
    if (collar) this.itemService.editDevice('collar', collar);
  }

  /** The switch moves only once the page has changed the forwarding and passes the account back. */
  protected movebankToggle(id: number, toggle: { checked: boolean }): void {
    // Puts the switch back to the state the account has now, undoing the move the click just made.
    // It must come before the emit, which reads the same property: with forwarding off, a click
    // emits isInMovebank false, the state before the change.
    toggle.checked = this.isMovebankSyncEnabled();
    this.toggleMovebankDevice.emit({ id, isInMovebank: toggle.checked });
  }
}
