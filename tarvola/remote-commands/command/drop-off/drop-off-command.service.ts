/*
 * Turns the selected collars into one row for each attached drop-off, and the rows into release
 * commands. The records stay untouched: what the user does is appended to edits, and
 * selectedDropOffData is computed from records and edits together. The checks and the commands all
 * start from those rows, so a removed row drops out of both. After a send, the caller hands the
 * commands to removeFired, which takes their rows out.
 */
import { computed, inject, Injectable, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Subject } from 'rxjs';
import type { DeviceCommandType } from '#common/records/enumerations/command';
import type { CollarDto } from '#common/records/items/device';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { isAtLeastDeviceManager } from '#web/items/shares/role-tests';
import type { WellKnownParameter } from '#web/parameters/display/well-known-parameters';
import { ParametersIdentifierService } from '../parameters-identifier.service';
import { RemoteCommandProviderService } from '../remote-command-provider';
import { RemoteCommandsService } from '../remote-commands.service';
import { toldOfSelection } from '../told-of-selection';
import {
  type DropOffPlace,
  type DropOffSelectionRow,
  hasValidRadioControl,
  isSamePlace,
  releaseCommand,
  releasedDropOffId,
} from './drop-off-row';

/** What the user has done to a row. */
interface RowEdit extends DropOffPlace {
  isRemoved?: boolean;
  dropOffId?: number;
}

/** The drop-offs of the selected collars, and whether and how they can be released. */
@Injectable({ providedIn: 'root' })
export class DropOffCommandService {
  private readonly provider = inject(RemoteCommandProviderService);
  private readonly builder = inject(RemoteCommandsService);
  private readonly identifiers = inject(ParametersIdentifierService);
  private readonly remoteDeviceCommands = toSignal(this.provider.remoteDeviceCommands$);
  private readonly isTold = toldOfSelection(this.provider, this.provider.remoteDeviceCommands$);
  private readonly dropOffs = toSignal(this.provider.selectedDropOffs$);
  private readonly deviceTypes = toSignal(this.provider.deviceTypes$);

  /** They outlast changes of the records, and end when their collar leaves the selection. */
  private readonly edits = linkedSignal<number[], RowEdit[]>({
    source: this.builder.selectedCollarIds,
    // On the first run there is no previous value and the list starts empty. Later, deselecting
    // collar 7 drops its edits, so selecting it again shows its rows as recorded.
    computation: (ids, previous) => previous?.value.filter(({ idDevice }) => ids.includes(idDevice)) ?? [],
  });

  /**
   * Sorted by collar id, with internal before external. rowOf gives undefined for an empty or
   * removed place, and the flatMap leaves it out.
   */
  readonly selectedDropOffData = computed(() => {
    const edits = this.edits();
    return this.builder
      .selectedRecords()
      .toSorted((first, second) => first.id - second.id)
      .flatMap((collar) =>
        (['internal', 'external'] as const).flatMap((type) => this.rowOf(collar, type, edits) ?? []),
      );
  });
  /** The rows, after each change that the user makes to them. */
  readonly updatedDropOffData$ = new Subject<DropOffSelectionRow[]>();

  /**
   * A collar with both an internal and an external drop-off has two rows, so its id would appear
   * twice without the Set.
   */
  readonly selectedCollarsIds = computed(() => [...new Set(this.collarsOfRows(() => true))]);
  readonly devicesWithoutRadioControl = computed(() =>
    this.collarsOfRows(({ radioControl }) => !hasValidRadioControl(radioControl)),
  );
  /**
   * One share with a sufficient role is enough. A collar without shares is listed here and blocks
   * the release.
   */
  readonly devicesWithoutDeviceManagerPermission = computed(() =>
    this.collarsOfRows(({ admins }) => !admins.some(({ role }) => isAtLeastDeviceManager(role))),
  );
  /**
   * One collar in either list is enough here. Whether a given row gets a command is decided in
   * releases.
   */
  readonly isReleaseOffered = computed(() => {
    const offers = this.remoteDeviceCommands();
    return !!(offers?.DROP_OFF_RELEASE?.length || offers?.DROP_OFF_RELEASE_LONG?.length);
  });
  /**
   * The test for rows comes first because the two lists of obstacles are also empty when nothing
   * is selected.
   */
  readonly isDropOffEnabled = computed(
    () =>
      this.selectedDropOffData().length > 0 &&
      this.isTold() &&
      this.isReleaseOffered() &&
      this.devicesWithoutRadioControl().length === 0 &&
      this.devicesWithoutDeviceManagerPermission().length === 0,
  );
  readonly isMaxDropOffsReached = computed(
    () => this.builder.isLimitedByHeader() && this.selectedDropOffData().length > 1,
  );

  /** One release for each row whose collar takes one. */
  generateDropOffCommand(): CustomerNewRemoteCommandDto[] {
    return this.releases(this.selectedDropOffData(), ['DROP_OFF_RELEASE_LONG', 'DROP_OFF_RELEASE']);
  }

  /** The releases that the cloud is asked about before any is fired. */
  releasesToValidate(): CustomerNewRemoteCommandDto[] {
    // Rows without a visible record are left out, so this list can be shorter than the one that is
    // fired.
    const rows = this.selectedDropOffData().filter(({ dropOffExtended }) => dropOffExtended);
    return this.releases(rows, ['DROP_OFF_RELEASE', 'DROP_OFF_RELEASE_LONG']);
  }

  remove({ idDevice, dropOffType }: DropOffPlace): void {
    this.edit({ idDevice, dropOffType, isRemoved: true });
  }

  addDropOff({ idDevice, dropOffType }: DropOffPlace, dropOffId: number): void {
    // Only drop-offs of the selected collars are accepted, as rowOf looks up the chosen id in this
    // same list.
    if (this.dropOffs()?.some(({ id }) => id === dropOffId)) this.edit({ idDevice, dropOffType, dropOffId });
  }

  /** Takes out the rows whose release is on its way, so that they cannot be fired twice. */
  removeFired(commands: readonly CustomerNewRemoteCommandDto[]): void {
    // Collar and drop-off must both match, since firing the internal one must leave the external
    // row of the same collar in place.
    const fired = this.selectedDropOffData()
      .filter((row) =>
        commands.some(
          ({ idDevice, deviceCommand }) => idDevice === row.idDevice && deviceCommand?.data === releasedDropOffId(row),
        ),
      )
      .map(({ idDevice, dropOffType }) => ({ idDevice, dropOffType, isRemoved: true }));
    // Unlike edit, this does not emit on updatedDropOffData$.
    this.edits.update((edits) => [...edits, ...fired]);
  }

  reset(): void {
    this.edits.set([]);
  }

  private edit(edit: RowEdit): void {
    // The edit must be stored before the rows are read, or listeners would get them as they were
    // before it.
    this.edits.update((edits) => [...edits, edit]);
    this.updatedDropOffData$.next(this.selectedDropOffData());
  }

  private collarsOfRows(test: (row: DropOffSelectionRow) => boolean): number[] {
    return this.selectedDropOffData()
      .filter(test)
      .map(({ idDevice }) => idDevice);
  }

  private releases(rows: DropOffSelectionRow[], preferred: DeviceCommandType[]): CustomerNewRemoteCommandDto[] {
    return rows.flatMap((row) => {
      // The order of the preferred types decides: the first whose list holds the collar is taken.
      // With the long release preferred and collar 7 listed only under DROP_OFF_RELEASE, it gets
      // that one; listed under neither, it gets no command.
      const type = preferred.find((candidate) => this.remoteDeviceCommands()?.[candidate]?.includes(row.idDevice));
      return type ? [releaseCommand(row, type)] : [];
    });
  }

  private rowOf(
    collar: CollarDto,
    dropOffType: DropOffPlace['dropOffType'],
    edits: readonly RowEdit[],
  ): DropOffSelectionRow | undefined {
    const place = { idDevice: collar.id, dropOffType };
    const dropOffId = collar[`${dropOffType}DropOffId`];
    // The latest edit of a place replaces the earlier ones and is not merged with them. Adding a
    // drop-off after a removal therefore brings the row back.
    const edit = edits.findLast((other) => isSamePlace(other, place));
    if (!dropOffId || edit?.isRemoved) return undefined;

    // If the collar carries 40 and the user picked 41, the row keeps dropOffId 40 while
    // dropOffExtended is the record of 41, and releasedDropOffId takes 41.
    const dropOff = this.dropOffs()?.find(({ id }) => id === (edit?.dropOffId ?? dropOffId));
    const deviceType = this.deviceTypes()?.find(({ id }) => id === dropOff?.deviceTypeId);
    // The user's own value wins over the first other entry. Entries without data are dropped
    // beforehand, so that an empty user entry does not hide a value that exists.
    const valueOf = (name: WellKnownParameter) => {
      const id = this.identifiers.id(name);
      const entries = dropOff?.parameterDataList?.filter(({ parameterId, data }) => parameterId === id && data != null);
      return (entries?.find(({ isUserData }) => isUserData) ?? entries?.at(0))?.data;
    };
    // Without a visible record the parameter values are undefined. Radio control then comes from
    // the copy in the collar's record, so the row can still pass that check.
    return {
      ...place,
      dropOffId,
      dropOffExtended: dropOff && { ...dropOff, deviceType },
      animalName: this.provider.getCurrentAnimalNameOfCollarId(collar.id),
      deviceMetaInformation: { lastReception: collar.lastReception },
      admins: collar.shares ?? [],
      radioControl: valueOf('radioFiring') ?? collar[`${dropOffType}DropOffRadioFiringParameterData`],
      releaseTimeMode: valueOf('releaseTimeMode'),
      absoluteReleaseTime: valueOf('releaseTimeAbsolute'),
      relativeReleaseTime: valueOf('releaseTimeRelative'),
    };
  }
}
