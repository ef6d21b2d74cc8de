/** Runs the work of one key in the order in which it was asked for. Other keys don't wait for it. */
export class Turns {
  private readonly last = new Map<string, Promise<unknown>>();

  take<Answer>(key: string, work: () => Promise<Answer>): Promise<Answer> {
    const answer = (this.last.get(key) ?? Promise.resolve()).then(work);
    const ended = answer.catch(() => {}); // told to whoever asked
    this.last.set(key, ended);
    return answer;
  }
}
