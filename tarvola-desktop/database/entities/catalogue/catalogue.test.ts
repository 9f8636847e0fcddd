/*
 * Checks the catalogue and device row classes on SQLite and on Postgres by writing records through
 * the insert queries and reading them back. The sample catalogue is stored before each test, and a
 * test then adds or changes the few rows it is about. Most checks compare downloaded records with
 * what the rows' `toDto` gives. The others cover placeholders, classes that are listed late,
 * dropped firmware, hidden parameter values, a lookup that competes with an open transaction, and
 * binary data.
 */
import { beforeEach, expect, test } from 'vitest';
import type { ParameterDto } from '#common/records/catalogue/parameter';
import { LibService } from '../../lib.service';
import { InsertQuery } from '../../queries/insert.query';
import { SelectQuery } from '../../queries/select.query';
import { describeOnBoth } from '../../testing/use-database';
import { BootloaderVersionEntity } from '../firmware/bootloader-version.entity';
import { FirmwareBinaryEntity, FirmwareBinaryPostgresEntity } from '../firmware/firmware-binary.entity';
import { FirmwareClassEntity } from '../firmware/firmware-class.entity';
import { FirmwareVersionEntity } from '../firmware/firmware-version.entity';
import { AnimalSpeciesEntity } from '../items/animal-species.entity';
import { ParameterCategoryEntity } from '../parameters/parameter-category.entity';
import { ParameterDataEntity } from '../parameters/parameter-data.entity';
import { ParameterEntity } from '../parameters/parameter.entity';
import { sampleCatalogue, storeSampleCatalogue } from '../testing/sample-catalogue';
import { CameraFormatEntity } from './camera-format.entity';
import { CameraTypeEntity } from './camera-type.entity';
import { DeviceClassEntity } from './device-class.entity';
import { DeviceTypeEntity } from './device-type.entity';
import { DeviceEntity } from './device.entity';
import { PcbTypeEntity } from './pcb-type.entity';

const { collarType, cameraType, firmware, firmwareClass, bootloader } = sampleCatalogue;

describeOnBoth('the catalogue', (_home, kind) => {
  // The first test reads the collar type, the firmware, its class and the bootloader without
  // storing them itself, so it depends on this step.
  beforeEach(storeSampleCatalogue);

  test('records come back as they were downloaded', async () => {
    const category = { id: 'radio', name: 'Radio', order: 0, subcategories: ['VHF'], isDeleted: false };
    const parameter: ParameterDto = {
      id: 'voltage',
      name: 'Voltage',
      identifier: 9,
      subsystemId: 'subsystem4',
      categoryId: 'radio',
      value: 'UNSIGNED_INT',
      factor: 0.001,
      offset: -1,
      write: false,
      enumCoding: { 0: 'Off' },
      validValueRange: { list: [1, 2] },
    };
    // `rfId` and `comment` are left out on purpose of the comparison: `toStrictEqual` counts a key
    // that holds undefined as a difference, so the record read back must not have these keys at
    // all.
    const pcbType = {
      id: 'board',
      deviceClassIdentifier: 1,
      deviceTypeIdentifier: 1,
      major: 2,
      minor: 0,
      possibleDeviceTypeIds: ['a', 'b'],
      isDeleted: false,
    };
    const species = { id: 'wolf', latin: 'Canis lupus', animalFeatureTypes: ['A', 'B'], isDeleted: false };
    await InsertQuery.orSync(ParameterCategoryEntity.fromDto(category));
    await InsertQuery.orSync(ParameterEntity.fromDto(parameter));
    await InsertQuery.orSync(PcbTypeEntity.fromDto(pcbType));
    await InsertQuery.orSync(AnimalSpeciesEntity.fromDto(species));
    await InsertQuery.orSync(CameraTypeEntity.fromDto(cameraType));
    // The formats are rows of their own, tied to the camera type by the id given here. The
    // `cameraType` compared below includes them, so reading the type has to gather them again.
    await InsertQuery.orSync(CameraFormatEntity.fromDtos(cameraType.cameraFormats, cameraType.id));

    for (const [rowClass, dto] of [
      [ParameterCategoryEntity, category],
      [ParameterEntity, parameter],
      [PcbTypeEntity, pcbType],
      [AnimalSpeciesEntity, species],
      [DeviceTypeEntity, collarType],
      [CameraTypeEntity, cameraType],
      [FirmwareClassEntity, firmwareClass],
      [FirmwareVersionEntity, firmware],
      [BootloaderVersionEntity, bootloader],
    ] as const) {
      // The second argument of `expect` is the failure message. It names the row class, since one
      // assertion serves the whole list.
      expect(await SelectQuery.dto.oneById(rowClass, dto.id), rowClass.name).toStrictEqual(dto);
    }
  });

  test('the placeholders are stored but give no record', async () => {
    await InsertQuery.do(DeviceEntity.fromId('collar', 1));
    for (const rowClass of [DeviceClassEntity, DeviceTypeEntity]) {
      // A list with one undefined shows that the row exists and that its `toDto` gave nothing. An
      // empty list would mean that the placeholder was not stored.
      expect(await SelectQuery.dto.byId(rowClass, 'UNKNOWN')).toEqual([undefined]);
    }
    // The row holds the placeholder as its type, which `toDto` turns into no type at all. The
    // parameter list stays because a device without values gives an empty list, not undefined.
    expect(await SelectQuery.dto.one(DeviceEntity)).toStrictEqual({ parameterDataList: [] });
  });

  test('what was listed before its class gets it later, and then keeps it', async () => {
    // Writes the same three rows, with the id 'early', under the given class id and returns the
    // references that they hold afterwards. Calling it again therefore shows what a repeated
    // download changes.
    const store = async (classId: string) => {
      await InsertQuery.orSync(DeviceTypeEntity.fromDto({ ...collarType, id: 'early', deviceClassId: classId }));
      await InsertQuery.orSync(FirmwareVersionEntity.fromDto({ ...firmware, id: 'early', firmwareClassId: classId }));
      await InsertQuery.orSync(BootloaderVersionEntity.fromDto({ ...bootloader, id: 'early', deviceTypeId: classId }));
      const type = await SelectQuery.oneById(DeviceTypeEntity, 'early');
      const version = await SelectQuery.oneById(FirmwareVersionEntity, 'early');
      const loader = await SelectQuery.oneById(BootloaderVersionEntity, 'early');
      return [type?.deviceClassId, version?.firmwareClassId, loader?.deviceTypeId];
    };
    // Nothing with the id 'late' is stored yet. The device type falls back to its column default,
    // while the two firmware references, which come back undefined, stay empty.
    expect(await store('late')).toEqual(['UNKNOWN', undefined, undefined]);
    await InsertQuery.do(DeviceClassEntity.fromDtos([{ id: 'late', name: 'Late', identifier: 9 }]));
    await InsertQuery.do(FirmwareClassEntity.fromDto({ ...firmwareClass, id: 'late' }));
    // The bootloader refers to a device type and not to a class, so it needs a type with the id
    // 'late' before its reference can be filled.
    await InsertQuery.do(DeviceTypeEntity.fromDto({ ...collarType, id: 'late' }));
    expect(await store('late')).toEqual(['late', 'late', 'late']);
    // 'elsewhere' is listed nowhere, yet the references neither move to it nor fall back to the
    // placeholder: once filled, they stay.
    expect(await store('elsewhere')).toEqual(['late', 'late', 'late']);
  });

  test('a device still names a firmware version that the catalogue has dropped', async () => {
    await InsertQuery.orSync(DeviceEntity.fromDto('collar', { id: 1, firmwareVersionId: firmware.id }));
    // The downloaded list holds only 'newer', so the sample firmware counts as dropped. It is
    // marked and not removed.
    await InsertQuery.orSyncWithSoftDelete(FirmwareVersionEntity.fromDtos([{ ...firmware, id: 'newer' }]));
    expect(await SelectQuery.id.all(FirmwareVersionEntity)).toEqual(['newer']);
    // `DeviceEntity.toDto` takes the firmware id from the joined version row and not from its own
    // column, so this passes only while the join still finds the dropped row.
    expect(await SelectQuery.dto.one(DeviceEntity)).toMatchObject({ firmwareVersionId: firmware.id });
  });

  test.each([
    { mode: 'none', ids: undefined },
    { mode: 'remote', ids: ['beacon', 'beacon'] },
    { mode: 'local', ids: ['beacon', 'beacon', 'deskOnly'] },
  ] as const)('a device in mode $mode has the values $ids and the user’s beacon frequency', async ({ mode, ids }) => {
    // Two rows share the parameter 'beacon' and differ in `isUserData`, so both must be kept. The
    // first value ends in a NUL character, which Postgres text cannot hold and which would make
    // `Number` give NaN.
    const parameterDataList = [
      { parameterId: 'beacon', data: '0\0', isUserData: true },
      { parameterId: 'beacon', data: '150' },
      { parameterId: 'deskOnly', data: '3' },
    ];
    // The type matters here: 'remote' looks up the parameters to hide by the device's type id, and
    // without `collarType` 'deskOnly' would not be found among them.
    await InsertQuery.orSync(DeviceEntity.fromDto('collar', { id: 1, deviceTypeId: collarType.id }));
    await InsertQuery.orSync(ParameterDataEntity.fromDeviceDto('collar', { id: 1, parameterDataList }));
    const dto = await (await SelectQuery.one(DeviceEntity))?.toDto(mode);
    // Sorted, because the order in which the rows are read is not part of the check. In mode
    // 'none' there is no list, and the optional chaining passes undefined through.
    expect(dto?.parameterDataList?.map(({ parameterId }) => parameterId).toSorted()).toEqual(ids);
    // The user's 0 wins over the 150, in mode 'none' too, because the frequency has a query of its
    // own. `toDto` tests the text and not the number, so '0' gives 0 and not undefined.
    expect(dto?.beaconFrequency).toBe(0);
  });

  test('a record read inside a transaction does not wait for one that waits for the transaction', async () => {
    // The ids to hide are cached by device type for the life of the process. A type id that is new
    // for each database makes sure that the lookup really reaches the database.
    const device = DeviceEntity.fromDto('collar', { id: 1, deviceTypeId: `new on ${kind}` });
    // With an empty list of values and an empty beacon frequency given, the only thing left to
    // read is the set of parameter ids to hide.
    const read = () => device.toDto('remote', [], '');
    const [opened, hasOther] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
    // The steps are forced into one order: the transaction opens, the outside read starts, and
    // only then does the transaction do the same read. If the inside read were handed the outside
    // one's pending lookup, on SQLite neither could finish and the test would time out.
    const inside = LibService.transaction(async () => {
      opened.resolve();
      await hasOther.promise;
      return read();
    });
    await opened.promise;
    const outside = read();
    hasOther.resolve();
    expect(await inside).toEqual(await outside);
  });

  test('a firmware image comes back bit for bit', async () => {
    const imageClass = kind === 'sqlite' ? FirmwareBinaryEntity : FirmwareBinaryPostgresEntity;
    // Holds every byte value from 0 to 255 once, so a conversion to text anywhere on the way would
    // show.
    const bytes = Uint8Array.from({ length: 256 }, (_, index) => index);
    await InsertQuery.do(new imageClass(bytes, firmware.id));
    // Both sides are spread into plain arrays, so that only the bytes count and not the array
    // class that the driver returns. A missing row gives an empty list and fails the comparison.
    expect([...((await SelectQuery.oneById(imageClass, firmware.id))?.binary ?? [])]).toEqual([...bytes]);
  });
});
