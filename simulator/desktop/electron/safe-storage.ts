/*
 * Encrypts and decrypts strings with AES-256-GCM under a single key, which is read from its file
 * at first use and then kept in memory. Both directions rely on the same layout: nonce, tag, then
 * the encrypted text.
 */
import type * as Electron from 'electron';
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { app, needsReady } from './app';

const algorithm = 'aes-256-gcm';
const nonceSize = 12;
const tagSize = 16;

let knownKey: Buffer | undefined;

/** Stands for the system's key ring: a key that only this user can read, kept beside the user's data. */
function key(): Buffer {
  return (knownKey ??= storedKey());
}

function storedKey(): Buffer {
  const folder = app.getPath('userData');
  const file = join(folder, 'Storage Key');
  mkdirSync(folder, { recursive: true });
  try {
    // The 'wx' flag fails when the file exists, so an earlier key is never replaced, which would
    // make everything encrypted with it unreadable. EEXIST is therefore the usual case after the
    // first run.
    writeFileSync(file, randomBytes(32), { mode: 0o600, flag: 'wx' });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
  }
  return readFileSync(file);
}

export const safeStorage = {
  isAsyncEncryptionAvailable: async () => app.isReady(),
  async encryptStringAsync(text) {
    needsReady('safeStorage');
    // GCM must not see a nonce twice under one key, so each call draws a new one.
    const nonce = randomBytes(nonceSize);
    const cipher = createCipheriv(algorithm, key(), nonce);
    const sealed = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
    // The tag exists only after final(). A text of 5 bytes gives 12 + 16 + 5 = 33 bytes.
    return Buffer.concat([nonce, cipher.getAuthTag(), sealed]);
  },
  async decryptStringAsync(encrypted) {
    needsReady('safeStorage');
    const decipher = createDecipheriv(algorithm, key(), encrypted.subarray(0, nonceSize));
    // Has to come before final(), which throws if the tag doesn't match the data and key.
    decipher.setAuthTag(encrypted.subarray(nonceSize, nonceSize + tagSize));
    const text = decipher.update(encrypted.subarray(nonceSize + tagSize));
    const result = Buffer.concat([text, decipher.final()]).toString('utf8');
    return { result, shouldReEncrypt: false };
  },
} satisfies Partial<Electron.SafeStorage>;
