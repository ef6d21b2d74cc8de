/**
 * What may wait for another process is done one after the other: all of the program's threads for such calls are few,
 * and a browser that hangs must not hold more than one of them.
 */
export class Errands {
  private last: Promise<unknown> = Promise.resolve();

  run(errand: () => Promise<void>): Promise<void> {
    const done = this.last.then(errand);
    this.last = done.catch(() => {}); // told to whoever asked for it
    return done;
  }
}
