/*
 * Checks the comparison with made-up collars whose values, schedules and fences differ in chosen
 * places. A helper builds the service, hands it its sources and lets its effect run, so that each
 * test can read the computed signals and the shared parameter store straight away.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { factory, parameter, user } from '#web/parameters/testing/parameter-records';
import { CollarComparisonService, type ComparisonCollar } from './collar-comparison.service';

function compare(...devices: Partial<ComparisonCollar>[]): CollarComparisonService {
  // The injection context is needed because the field initializers call inject and the constructor
  // registers an effect.
  const service = TestBed.runInInjectionContext(() => new CollarComparisonService());
  const collars = devices.map((device, index): ComparisonCollar => ({
    id: index + 1,
    label: 'Collar',
    schedules: [],
    virtualFenceConstructionRules: [],
    parameterDataList: [],
    availableParameterConfigs: [
      { parameterId: 'remote', userAccess: 'WRITE_REMOTE' },
      { parameterId: 'local', userAccess: 'WRITE_LOCAL' },
    ],
    ...device,
  }));
  // No collar offers "unoffered" by default, so it must not turn up among the available
  // parameters.
  service.setDataSources({
    collars: () => collars,
    parameters: () => ['remote', 'local', 'unoffered'].map((id) => parameter(id)),
    parameterCategories: () => [],
    parameterSubsystems: () => [],
  });
  // Runs the pending constructor effect, which fills the store that a test below reads.
  TestBed.tick();
  return service;
}

test('a single device has no columns and lists all that it offers', () => {
  const service = compare({});
  expect(service.displayedParameters().map(({ id }) => id)).toEqual(['remote', 'local']);
  // With one device there is nothing to compare, so "no differences" is false as well.
  expect([service.valueOverrideByParameterId().size, service.hasNoDifferences()]).toEqual([0, false]);
});

test('values in force are compared, and a local one counts only under "all"', () => {
  const first = [factory('remote', '1'), user('remote', '2'), factory('local', '4')];
  const second = [factory('remote', '2'), user('remote'), factory('local', '4'), user('local', '')];
  const service = compare({ parameterDataList: first }, { parameterDataList: second });
  // The user entry without a value falls back to the factory's "2", but the empty local one stands
  // over the factory's "4" and shows as a dash.
  expect([...(service.valueOverrideByParameterId().get('Device 2')?.values() ?? [])]).toEqual(['2', '—']);
  // The local parameter differs, yet it needs local write access and so does not count for
  // customers.
  expect([[...service.differingParameterIds()], service.hasNoDifferences()]).toEqual([['local'], true]);
  service.userOrFactory.set('all');
  expect(service.hasNoDifferences()).toBe(false);
  expect(service.deviceTypeParameterConfigWithAvailableList()[0].availableForDevices).toEqual([1, 2]);
  // The second device adds only its local user entry; its other three share an identity with
  // entries of the first.
  expect(TestBed.inject(ParameterDataService).parameterDataList()).toEqual([...first, user('local', '')]);
});

test('schedules in force and fences are compared', () => {
  const own: ScheduleDto = { scheduleType: 'GPS', userDefined: true, rules: [] };
  const rule = { startTime: '2000-01-01', endTime: '2050-01-01', periodLength: 86_400, sequences: [] };
  const fence = { insidePoint: { latitude: 1, longitude: 2 }, fencePoints: [] };
  const service = compare(
    { schedules: [{ scheduleType: 'GPS', rules: [rule] }, own] },
    { schedules: [own, { scheduleType: 'VHF', rules: [rule] }], virtualFenceConstructionRules: [fence] },
  );
  // GPS is absent because the first device's user-defined schedule without rules takes the place
  // of its other one and equals the second's.
  expect(Object.fromEntries(service.multiDeviceValuesByScheduleType())).toEqual({
    VHF: 'Selected devices have different VHF schedules.',
    VIRTUAL_FENCE_MAP: 'Selected devices have different Virtual Fence Map schedules.',
  });
  expect(service.telemetryCategoryTitles().map(({ label }) => label)).toEqual(['Schedules', 'Virtual Fence Map']);
});
