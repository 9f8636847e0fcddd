/*
 * Covers several small services, each through its public methods and with real browser objects
 * such as the window and session storage. The tests do not build on each other.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Title } from '@angular/platform-browser';
import { provideRouter, Router, TitleStrategy } from '@angular/router';
import { expect, test } from 'vitest';
import { TimeService } from '#web/shared/dates/time.service';
import { AppTitleStrategy } from './app-title.strategy';
import { MobileService } from './mobile.service';
import { UtilService } from './util.service';

test('the document title follows the route', async () => {
  const routes = [
    { path: 'collars', title: 'collars', children: [] },
    { path: 'other', children: [] },
  ];
  TestBed.configureTestingModule({
    providers: [provideRouter(routes), { provide: TitleStrategy, useClass: AppTitleStrategy }],
  });
  for (const [path, title] of [
    ['/collars', 'Collars'],
    ['/other', 'Tarvola'],
  ]) {
    await TestBed.inject(Router).navigateByUrl(path);
    expect(TestBed.inject(Title).getTitle()).toBe(title);
  }
});

test('only a resize across the threshold counts as a change', () => {
  const mobile = TestBed.inject(MobileService);
  const resize = (innerWidth: number) => {
    // `Object.assign` returns the window itself, so the new width is in place before the event
    // makes the service read it.
    Object.assign(window, { innerWidth }).dispatchEvent(new Event('resize'));
    return [mobile.isOn(), mobile.didChangeLastEvent()];
  };
  // 1024 is not below the threshold, 1000 crosses it, and 900 stays on the same side, so the
  // second flag falls back to false.
  expect([1024, 1000, 900].map(resize)).toEqual([
    [false, false],
    [true, true],
    [true, false],
  ]);
});

test('local times follow the preferences', () => {
  const time = TestBed.inject(TimeService);
  const preferences = signal({ timezoneType: 'custom', timezone: 'Asia/Kolkata' });
  time.setUserPreferences(preferences);
  // 07:08 UTC plus five and a half hours is 12:38; the half second is dropped from the text.
  expect(time.convertToLocalTime('2021-05-06T07:08:09.500Z')).toBe('2021-05-06 12:38:09+05:30');
  // Only the signal changes, without a second `setUserPreferences`, so the service has to read it
  // anew. For `local` the stored time zone no longer counts.
  preferences.set({ timezoneType: 'local', timezone: 'Asia/Kolkata' });
  expect(time.localTimeZone()).toBe(Intl.DateTimeFormat().resolvedOptions().timeZone);
});

// 2.2.9 is the telling case: its release is higher, but the lower minor number has already
// decided.
test.each([
  ['2.3.5', true],
  ['2.2.9', false],
  ['3.0.0', true],
  ['2.3.4', false],
])('firmware %s is newer than 2.3.4: %s', (newest, isNewer) => {
  const firmware = (text: string) => {
    const [major, minor, release] = text.split('.').map(Number);
    return { version: { major, minor, release } };
  };
  const device = { firmwareVersion: firmware('2.3.4'), newestFirmwareVersion: firmware(newest) };
  expect(TestBed.inject(UtilService).hasNewerFirmware(device)).toBe(isNewer);
});

test('a new device selection drops only the state of local devices', () => {
  for (const key of ['local-device-1', 'local-device-2', 'device-list-filters-1']) sessionStorage.setItem(key, '1');
  TestBed.inject(UtilService).clearDeviceSelectorSession();
  // The device ids are overwritten with an empty list, not removed, and the filters survive.
  expect({ ...sessionStorage }).toEqual({ 'device-list-filters-1': '1', DeviceIds: '[]' });
});
