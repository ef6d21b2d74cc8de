import { raisedText } from '../../../../common/markdown/raisedText';

/** A text that is put together of pieces, some of them raised. Those that follow each other are marked as one. */
export class PiecedText {
  private readonly pieces: string[] = [];
  private raised = '';

  add(piece: string, isRaised = false): void {
    if (isRaised) {
      this.raised += piece;
    } else if (piece) {
      this.endRaised();
      this.pieces.push(piece);
    }
  }

  toString(): string {
    this.endRaised();
    return this.pieces.join('');
  }

  private endRaised(): void {
    if (!this.raised) return;
    // At the start of a line or word, it is the mark of a footnote.
    const isMark = !/\S$/.test(this.pieces.at(-1) ?? '');
    this.pieces.push(isMark ? this.raised : raisedText(this.raised));
    this.raised = '';
  }
}
