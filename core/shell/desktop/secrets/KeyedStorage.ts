import type { SecureStorage } from '../../types';
import { SecureStore } from './SecureStore';

/** The secure storage before and after the system's keyring has answered. */
export class KeyedStorage implements SecureStorage {
  private store = new SecureStore(undefined);

  unlock(key: Uint8Array | undefined): void {
    this.store = new SecureStore(key);
  }

  isAvailable(): boolean {
    return this.store.isAvailable();
  }

  encrypt(text: string): Uint8Array {
    return this.store.encrypt(text);
  }

  decrypt(bytes: Uint8Array): string {
    return this.store.decrypt(bytes);
  }
}
