/** After that it would be too old to be shown, even for a moment. */
const LIFETIME_MS = 1000;

/**
 * The answer to what a view asks first. Asked for just before the view is drawn, it lets the view appear whole. The view takes
 * it for its first picture only, and asks again by itself.
 */
export class EarlyAnswer<Question, Answer> {
  private known?: { readonly question: Question; readonly answer: Answer };

  constructor(readonly request: (question: Question) => Promise<Answer>) {}

  async ask(question: Question): Promise<void> {
    const known = { question, answer: await this.request(question) };
    this.known = known;
    setTimeout(() => {
      if (this.known === known) this.known = undefined;
    }, LIFETIME_MS);
  }

  /** Nothing unless this very question was the last one. */
  find(question: Question): Answer | undefined {
    const { known } = this;
    return known && known.question === question ? known.answer : undefined;
  }
}
