import { Errands } from './Errands';

/** Runs the work of one key in the order in which it was asked for. Other keys don't wait for it. */
export class Turns {
  private readonly errands = new Map<string, Errands>();

  take<Answer>(key: string, work: () => Promise<Answer>): Promise<Answer> {
    const errands = this.errands.get(key) ?? new Errands();
    this.errands.set(key, errands);
    return errands.run(work);
  }
}
