const OPEN = 0;
const OCCUPIED = 1;
const CLOSED = 2;

/** Far beyond any check: only a thread that died at the wrong moment keeps a caller this long. */
const PATIENCE_MS = 60_000;

/** Lets a thread use a file once, and lets another one end that use without waiting for events. */
export class FileGate {
  private readonly state: Int32Array;

  /** The memory is what both threads share. */
  constructor(readonly memory = new SharedArrayBuffer(Int32Array.BYTES_PER_ELEMENT)) {
    this.state = new Int32Array(memory);
  }

  /** False when the gate was closed first. */
  enter(): boolean {
    return Atomics.compareExchange(this.state, 0, OPEN, OCCUPIED) === OPEN;
  }

  leave(): void {
    Atomics.store(this.state, 0, CLOSED);
    Atomics.notify(this.state, 0);
  }

  /** Returns when nobody is inside, and nobody can come in any more. */
  close(): void {
    const before = Atomics.compareExchange(this.state, 0, OPEN, CLOSED);
    if (before === OCCUPIED) Atomics.wait(this.state, 0, OCCUPIED, PATIENCE_MS);
  }
}
