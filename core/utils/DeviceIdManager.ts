import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { errorCode } from './codedError';
import { writeFileAtomicSync } from './files/atomicFile';
import { getUserDataPath } from './files/userDataPath';

const MIN_LENGTH = 8;

/** Tells this installation from the user's other devices. The id lies in a file beside the data. */
export class DeviceIdManager {
  private id: string | undefined;
  private file: string | undefined;

  /** Never fails: when the file can be neither read nor written, the id lasts as long as the process. */
  getDeviceId(): string {
    this.id ??= this.load() ?? this.create();
    return this.id;
  }

  /** The part of the id that marks the device's own files. */
  getShortDeviceId(): string {
    const id = this.getDeviceId();
    return id.split('-', 1)[0] || id.slice(0, 8);
  }

  isOwnFile(fileName: string): boolean {
    const id = this.getShortDeviceId();
    return fileName.includes(`_${id}_`) || fileName.includes(`-${id}-`);
  }

  getDeviceIdPath(): string {
    this.file ??= path.join(getUserDataPath(), 'device-id.txt');
    return this.file;
  }

  generateDeviceId(): string {
    return `${randomBytes(4).toString('hex')}-${Date.now().toString(36).slice(-4)}`;
  }

  private load(): string | undefined {
    try {
      const id = readFileSync(this.getDeviceIdPath(), 'utf8').trim();
      if (id.length < MIN_LENGTH) return undefined;
      console.log('[DeviceIdManager] 已加载设备 ID:', id);
      return id;
    } catch (error) {
      if (errorCode(error) !== 'ENOENT') console.warn('[DeviceIdManager] 读取设备 ID 失败:', error);
      return undefined;
    }
  }

  private create(): string {
    const id = this.generateDeviceId();
    try {
      writeFileAtomicSync(this.getDeviceIdPath(), id);
      console.log('[DeviceIdManager] 已生成并保存新设备 ID:', id);
    } catch (error) {
      console.error('[DeviceIdManager] 保存设备 ID 失败:', error);
    }
    return id;
  }
}

let instance: DeviceIdManager | undefined;

/** The device id of this process. */
export function getInstance(): DeviceIdManager {
  instance ??= new DeviceIdManager();
  return instance;
}
