/*
 * Plays one long session in the main window while `devices.steer` plugs, unplugs and inspects the
 * devices behind it. The steps share that window and the plugged devices, so they must run in
 * order: the update brings collar 41001 to the firmware on which it is configured, the configured
 * frequency is looked up in the telemetry, and the exported file must contain it too. What the
 * window shows is checked through the page, and what arrived on the collar through `inspect`.
 */
import type { Page } from '@playwright/test';
import { readFile } from 'node:fs/promises';
import { accessibilityFindings } from '../support/accessibility';
import { openTab, press, row, rowAction } from '../support/controls';
import { expect, test } from '../support/fixtures';

/**
 * KML writes longitude before latitude, and the ring closes by repeating its first corner. The
 * corners span 21 to 21.1 and 50 to 50.1, so the middle is latitude 50.05, longitude 21.05, which
 * is the inside point expected on the collar after submitting.
 */
const fenceFile = `<kml xmlns="http://www.opengis.net/kml/2.2"><Placemark><name>Meadow</name><Polygon><outerBoundaryIs>
  <LinearRing><coordinates>21,50 21.1,50 21.1,50.1 21,50.1 21,50</coordinates></LinearRing>
</outerBoundaryIs></Polygon></Placemark></kml>`;

function screen(page: Page) {
  return {
    // The text matches as a substring, so the first row wins when several contain it.
    parameter: (name: string) => page.locator('.parameter-row').filter({ hasText: name }).first(),
    // The anchored pattern allows only a number after the name, so "Beacon" finds "Beacon 3" but
    // not "Beacon Schedule". The name goes into the pattern unescaped and must hold no special
    // characters.
    openCategory: (name: string) =>
      page
        .getByRole('navigation', { name: 'Categories' })
        .getByRole('button', { name: new RegExp(`^\\s*${name}\\s*\\d*\\s*$`) })
        .click(),
  };
}

test('a collar is plugged in, updated, configured across a pulled cable, and exported', async ({
  mainWindow: page,
  shell,
  devices,
}, testInfo) => {
  const { parameter, openCategory } = screen(page);

  await test.step('a collar without a share asks for access until it leaves', async () => {
    await devices.steer('plug', 'unsharedCollar');
    await expect(page.getByRole('dialog')).toContainText('41006');
    await expect(page).toHaveURL(/\/local$/);
    await expect(row(page, '41006')).toContainText('no access');
    await devices.steer('unplug', 'unsharedCollar');
    // Nothing in the dialog is pressed: pulling the cable alone has to close it.
    await expect(page.getByRole('dialog')).toHaveCount(0);
  });

  await test.step('older firmware is updated', async () => {
    await devices.steer('plug', 'collar');
    await expect(row(page, '41001')).toContainText('4.1.5');
    await press(page, 'Update');
    await expect(row(page, '41001')).toContainText('4.2.0');
    // The next step clicks in the page, so the dialog has to be gone by then.
    await expect(page.getByRole('dialog')).toHaveCount(0);
  });

  await test.step('edits come back with the device', async () => {
    await row(page, '41001').getByText('41001').click();
    await openTab(page, 'Configuration');
    await openCategory('Beacon');
    const power = parameter('Beacon Power').getByRole('textbox');
    await power.fill('999');
    await power.blur();
    // The value out of range blocks Submit, so it is discarded before the edits that are meant to
    // reach the collar.
    await expect(parameter('Beacon Power')).toContainText('value out of range');
    await expect(page.getByRole('button', { name: 'Submit' })).toBeDisabled();
    await parameter('Beacon Power').getByRole('button', { name: 'Discard changes' }).click();
    // Entered in MHz but held by the collar in Hz: 151.5 becomes '151500000' in the inspection
    // below.
    await parameter('Beacon Frequency').getByRole('spinbutton').fill('151.5');
    await openCategory('Beacon Schedule');
    await page.getByRole('slider', { name: 'Schedule end' }).press('ArrowRight');
    await openCategory('Virtual Fence Map');
    await page
      .locator('rc-virtual-fence-view input[type=file]')
      .setInputFiles({ name: 'meadow.kml', mimeType: 'text/xml', buffer: Buffer.from(fenceFile) });
    await expect(page.getByRole('button', { name: 'Edit Meadow' })).toBeVisible();

    // The cable is pulled before anything is submitted, so the three valid edits exist only in the
    // application at this point.
    await devices.steer('unplug', 'collar');
    await expect(page.getByText('No devices connected')).toBeVisible();
    await devices.steer('plug', 'collar');
    await expect(row(page, '41001')).toContainText('read/write');
    await row(page, '41001').getByText('41001').click();
    await expect(page.getByText('Restored unsaved changes for device 41001.')).toBeVisible();
  });

  await test.step('the edits reach the device and are read back', async () => {
    await press(page, 'Submit');
    await press(page, 'Confirm');
    // Polled because writing goes on after Confirm. Schedules of other types may be present, but
    // the VHF one must have exactly one rule with one sequence. The fence must have exactly two
    // entries, of which the first may hold anything.
    await expect
      .poll(() => devices.steer('inspect', 'collar'))
      .toMatchObject({
        parameters: { '132:1': '151500000' },
        schedules: expect.arrayContaining([
          expect.objectContaining({
            scheduleType: 'VHF',
            rules: [expect.objectContaining({ sequences: [{ offset: 360, duration: 735 }] })],
          }),
        ]),
        fence: [{}, { insidePoint: { latitude: 50.05, longitude: 21.05 } }],
      });
    await openTab(page, 'Telemetry');
    await openCategory('Beacon');
    await expect(parameter('Beacon Frequency')).toContainText('151.500 MHz (Factory: 150.025 MHz)');
    expect(await accessibilityFindings(page)).toEqual([]);
  });

  await test.step('the telemetry is exported', async () => {
    const path = testInfo.outputPath('telemetry.json');
    await rowAction(page, '41001', 'Export Telemetry JSON');
    // The export waits for a file dialog, which is answered with a path in the test's own output
    // folder. The suggested name may hold no colons in its time.
    const { suggestedName } = await shell.answerFileDialog(path);
    expect(suggestedName).toMatch(/^Telemetry-Collar41001-[\dTZ-]+\.json$/);
    // Until the file exists, reading it fails; the empty text stands in for that, so that polling
    // goes on.
    await expect.poll(() => readFile(path, 'utf8').catch(() => '')).toContain('151.500 MHz');
  });

  await test.step('a terminal lists what it holds', async () => {
    await devices.steer('plug', 'terminal');
    await expect(row(page, '901')).toContainText('read/write');
    await row(page, '901').getByText('901').click();
    await expect(parameter('Collar List')).toContainText('41002, 41003');
    await expect(parameter('Drop Off List')).toContainText('61001');
  });
});
