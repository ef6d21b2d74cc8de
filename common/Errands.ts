/** Does one thing after the other, also where an earlier one has failed. That is told to whoever asked for it. */
export class Errands {
  protected last: Promise<unknown> = Promise.resolve();

  run<Answer>(errand: () => Answer | Promise<Answer>): Promise<Answer> {
    const answer = this.last.then(errand);
    this.last = answer.catch(() => {});
    return answer;
  }
}
