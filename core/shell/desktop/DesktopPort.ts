import { EventEmitter } from 'node:events';
import { Worker } from 'node:worker_threads';

interface PortEvents {
  message: [message: unknown];
  /** The thread died. The next message starts a new one. */
  died: [];
}

/** The way to the desktop thread, which starts with the first message. */
export class DesktopPort extends EventEmitter<PortEvents> {
  private worker?: Worker;

  constructor(private readonly script: URL) {
    super();
  }

  postMessage(message: unknown): void {
    this.worker ??= this.start();
    this.worker.postMessage(message);
  }

  private start(): Worker {
    const worker = new Worker(this.script, { stderr: true });
    // What it warns of belongs into the program's log too.
    worker.stderr.setEncoding('utf8').on('data', (text: string) => console.warn(text.trimEnd()));
    worker.on('message', (message) => this.emit('message', message));
    worker.on('error', (error) => console.error('[Shell] 桌面线程出错:', error));
    worker.on('exit', () => {
      this.worker = undefined;
      this.emit('died');
    });
    return worker;
  }
}
