/*
 * Checks the shared card and the device specs by what they show and emit. The card and collar
 * specs are rendered and clicked, while the belt's rows are computed directly from the data.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import type { BeltDto } from '#common/records/items/device-build';
import { click, emitted, render, screenProviders, settle, texts } from '../testing/screen';
import { CardComponent } from './card/card.component';
import { beltRows } from './device-specs/belt-rows';
import { CollarSpecsComponent } from './device-specs/collar-specs/collar-specs.component';

beforeEach(() => void TestBed.configureTestingModule({ providers: screenProviders }));

test("a card's header button follows its reactive flags and ignores clicks while disabled", async () => {
  // `isDisabled` and `doHide` are signals, so the test can change them after rendering without
  // passing new inputs.
  const button = { icon: 'edit', hoverText: 'Edit', onClick: vi.fn(), isDisabled: signal(true), doHide: signal(false) };
  await render(CardComponent, { headerIconButtons: [button] });
  // This click comes while the button is disabled and must be swallowed; of the two clicks only
  // the second may reach `onClick`.
  await click('Edit');
  button.isDisabled.set(false);
  await settle();
  await click('Edit');
  expect(button.onClick).toHaveBeenCalledOnce();

  button.doHide.set(true);
  await settle();
  expect(texts('button')).toEqual([]);
});

// A range needs both its bounds: with 30 alone, just the length is shown. A cotton layer of 0
// counts as empty, and the painted label is cut to three characters.
test.each<[BeltDto, string[]]>([
  [{ length: 35, minimalLength: 30, maximalLength: 40 }, ['35 cm (30 - 40)']],
  [{ minimalLength: 30, maximalLength: 40 }, ['30 - 40 cm']],
  [{ length: 35, minimalLength: 30, cottonLayer: 0 }, ['35 cm']],
  [{ paintedLabel: 'ABCDE', protective: true, punchingSpace: 12 }, ['ABC', 'true', ' - 12']],
])('the belt %j shows %j', (belt, shown) => {
  expect(beltRows(belt).map((row) => row.text)).toEqual(shown);
});

test('collar specs leave out empty values, report only permitted drop-offs and open the belt', async () => {
  const collar = {
    id: 12,
    externalDropOffId: 77,
    internalDropOffId: 78,
    beaconFrequency: 150_000_000,
    parameterDataList: [
      { parameterId: 'camera', data: '0' },
      { parameterId: 'camera', data: '3019', isUserData: true },
      { parameterId: 'vit', data: '7101' },
      { parameterId: 'vit', isUserData: true },
      { parameterId: 'mit', data: '0' },
    ],
    currentBuild: { belt: { color: 'brown' } },
  };
  // The altitude of 0 is expected to be left out, while the voltage appears as "3.4 V". The
  // beacon's 150,000,000 is shown as "150.000 MHz".
  const lastPosition = { altitude: 0, mainVoltage: 3.4 };
  const parameterIds = { cameraId: 'camera', vaginalImplantId: 'vit', mortalityImplantId: 'mit' };
  const fixture = await render(CollarSpecsComponent, {
    collar,
    lastPosition,
    isExternalDropOffButtonClickable: true,
    ...parameterIds,
  });
  // Starts collecting before the clicks, since an output does not repeat earlier events.
  const shown = emitted(fixture.componentInstance.showDropOff);
  expect(texts('.value')).toEqual(['None', '77', '78', '', '3019', '7101', '3.4 V', '150.000 MHz']);

  // Both drop-off numbers are clicked, but only the external one was made clickable, so a single
  // event with 77 is expected.
  await click('77');
  await click('78');
  expect(shown).toEqual([{ dropOffId: 77, collarId: 12, type: 'external' }]);
  await click('Belt details');
  expect(texts('h2, quillmark-belt-info .value')).toEqual(['Belt 12', 'brown']);
});
