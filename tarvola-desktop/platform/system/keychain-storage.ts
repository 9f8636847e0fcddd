import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import type { SecureStorage } from '../interfaces/system';

const algorithm = 'aes-256-gcm';
const keyLength = 32;
const nonceLength = 12;
const authTagLength = 16;

async function keyFromKeychain(): Promise<Buffer> {
  const { AsyncEntry } = await import('@napi-rs/keyring');
  // The kernel's key store, which would be the fallback on Linux, forgets its keys at the next boot.
  const entry = new AsyncEntry('Tarvola Desktop', 'storage-key', { linux: { store: 'secret-service' } });
  const stored = await entry.getPassword();
  if (stored) return Buffer.from(stored, 'base64');
  const key = randomBytes(keyLength);
  await entry.setPassword(key.toString('base64'));
  return key;
}

/** Encrypts under one key that the system's keychain holds. The bytes are nonce, tag and cipher text, in that order. */
export class KeychainStorage implements SecureStorage {
  private loading?: Promise<Buffer>;

  constructor(private readonly loadKey = keyFromKeychain) {}

  isAvailable(): Promise<boolean> {
    return this.key().then(
      () => true,
      () => false,
    );
  }

  async encrypt(text: string): Promise<Buffer> {
    const nonce = randomBytes(nonceLength);
    const cipher = createCipheriv(algorithm, await this.key(), nonce, { authTagLength });
    const encrypted = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
    return Buffer.concat([nonce, cipher.getAuthTag(), encrypted]);
  }

  async decrypt(bytes: Uint8Array): Promise<string> {
    const textStart = nonceLength + authTagLength;
    const decipher = createDecipheriv(algorithm, await this.key(), bytes.subarray(0, nonceLength), { authTagLength });
    decipher.setAuthTag(bytes.subarray(nonceLength, textStart));
    return Buffer.concat([decipher.update(bytes.subarray(textStart)), decipher.final()]).toString('utf8');
  }

  /** A failure is not remembered: the user may unlock the keychain later. */
  private key(): Promise<Buffer> {
    return (this.loading ??= this.loadKey().catch((cause: unknown) => {
      this.loading = undefined;
      throw new Error('Secure storage is not available', { cause });
    }));
  }
}
