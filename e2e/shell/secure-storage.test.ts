/*
 * Checks that the platform encrypts text only when the system has a keyring, and that the
 * encrypted bytes can still be read after the shell restarts.
 */
import { expect } from '@playwright/test';
import { test } from './trial/fixtures';
import { connectTrial, trialOptions } from './trial/trial';

test('without a keyring secure storage is unavailable', async ({ trial }) => {
  expect(await trial.call('isSecure')).toBe(false);
  await expect(trial.call('encrypt', 'secret')).rejects.toThrow('not available');
});

test.describe('with a keyring', () => {
  test.use({ keyring: true });

  test('a secret can be read after a restart, unless it was changed', async ({ trial, launch }) => {
    const bytes = await trial.call('encrypt', 'secret');
    expect(Buffer.from(bytes).includes('secret')).toBe(false);
    await trial.shell.stop();

    const { call } = await connectTrial(await launch(trialOptions));
    expect(await call('decrypt', bytes)).toBe('secret');
    // Flipping one bit of the last byte must make decryption fail, not return some other text.
    bytes[bytes.length - 1] ^= 1;
    await expect(call('decrypt', bytes)).rejects.toThrow();
  });
});
