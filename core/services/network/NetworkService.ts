import { EventEmitter } from 'node:events';
import { getShell } from '../../shell';

const POLL_MS = 30_000;

interface NetworkEvents {
  'status-changed': [isOnline: boolean];
}

/** Follows whether the computer has a connection at all, and tells every window. */
export class NetworkService extends EventEmitter<NetworkEvents> {
  private online: boolean;
  private timer?: NodeJS.Timeout;

  constructor(private readonly shell = getShell()) {
    super();
    this.online = shell.network.isConnected();
  }

  isOnline(): boolean {
    return this.online;
  }

  start(): void {
    this.stop();
    this.timer = setInterval(() => this.poll(), POLL_MS);
    this.tellWindows();
  }

  stop(): void {
    clearInterval(this.timer);
  }

  private poll(): void {
    const online = this.shell.network.isConnected();
    if (online === this.online) return;
    this.online = online;
    this.emit('status-changed', online);
    this.tellWindows();
  }

  private tellWindows(): void {
    for (const window of this.shell.windows.getAll()) window.send('network:status-changed', this.online);
  }
}

let instance: NetworkService | undefined;

export function getInstance(): NetworkService {
  instance ??= new NetworkService();
  return instance;
}
