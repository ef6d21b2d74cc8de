import { createHash, randomBytes } from 'node:crypto';
import { existsSync, readFileSync, statSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../common/errorMessage';
import { fieldsOf } from '../../common/isRecord';
import { errorCode } from './codedError';
import { writeFileAtomicSync } from './files/atomicFile';
import { getUserDataPath } from './files/userDataPath';
import { findComputer } from './findComputer';
import { jsonOrNothing } from './jsonOrNothing';

const MIN_LENGTH = 8;

/** Lies beside the id, and is copied with it. */
interface Origin {
  /** The computer where the folder got its first id. */
  readonly computer: string;
  readonly id: string;
  /** The very file that holds the present id: a copy is another one. */
  readonly file: string;
}

/** Tells this installation from the user's other devices. The id lies in a file beside the data. */
export class DeviceIdManager {
  private id: string | undefined;
  private file: string | undefined;
  private settled: Promise<string> | undefined;

  constructor(private readonly askForComputer = findComputer) {}

  /** Never fails: when the file can be neither read nor written, the id lasts as long as the process. */
  getDeviceId(): string {
    this.id ??= this.load() ?? this.create();
    return this.id;
  }

  /**
   * The id, once it is certain that the folder wasn't copied from another computer. Both may go on, so a copy gets an id
   * of its own, and the same one each time that it comes back there.
   */
  settleDeviceId(): Promise<string> {
    this.settled ??= this.settle().catch((error: unknown) => {
      console.warn('[DeviceIdManager] 核对设备 ID 失败:', errorMessage(error));
      return this.getDeviceId();
    });
    return this.settled;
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

  private async settle(): Promise<string> {
    const present = this.getDeviceId();
    const file = this.getDeviceIdPath();
    const originFile = path.join(path.dirname(file), 'device-origin.json');
    const known = existsSync(originFile) ? readOrigin(readFileSync(originFile, 'utf8')) : undefined;
    if (known?.file === identify(file)) return present;

    const computer = await this.askForComputer();
    if (!computer) return present;
    const origin = known ?? { computer, id: present };
    const id = origin.computer === computer ? origin.id : deriveId(origin.id, computer);
    if (id !== present) {
      writeFileAtomicSync(file, id);
      this.id = id;
      console.log('[DeviceIdManager] 这台电脑的设备 ID 改为:', id);
    }
    writeFileAtomicSync(originFile, JSON.stringify({ ...origin, file: identify(file) }));
    return id;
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

function readOrigin(text: string): Origin | undefined {
  const { computer, id, file } = fieldsOf(jsonOrNothing(text));
  const isWhole = typeof computer === 'string' && typeof id === 'string' && typeof file === 'string';
  return isWhole ? { computer, id, file } : undefined;
}

function identify(file: string): string {
  const { ino, birthtimeNs } = statSync(file, { bigint: true });
  return `${ino}-${birthtimeNs}`;
}

function deriveId(id: string, computer: string): string {
  const digits = createHash('sha256').update(`${id} ${computer}`).digest('hex');
  return `${digits.slice(0, 8)}-${digits.slice(8, 12)}`;
}

let instance: DeviceIdManager | undefined;

/** The device id of this process. */
export function getInstance(): DeviceIdManager {
  instance ??= new DeviceIdManager();
  return instance;
}
