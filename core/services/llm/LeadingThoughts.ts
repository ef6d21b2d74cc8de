/**
 * Separates the thoughts at the very start of a streamed text from the answer, and can write them
 * back in the same form. The place only moves forward, and once it is the answer, later marks are
 * plain text. An unfinished mark waits in held and is put before the next piece, so end must be
 * called to release the rest.
 */
const OPENING = '<think>';
const CLOSING = '</think>';

interface Parted {
  readonly thinking: string;
  readonly text: string;
}

/** As such a server has written it. */
export function withLeadingThoughts(thinking: string, text: string): string {
  return thinking.trim() ? `${OPENING}\n${thinking.trim()}\n${CLOSING}\n\n${text}` : text;
}

/** Some servers leave the thoughts of a model in its text, between marks before the answer. */
export class LeadingThoughts {
  /** What could still be a mark. */
  private held = '';
  private place: 'start' | 'thoughts' | 'gap' | 'answer' = 'start';

  part(delta: string): Parted {
    const text = this.held + delta;
    this.held = '';
    if (this.place === 'answer') return { thinking: '', text };
    if (this.place === 'start') return this.readStart(text);
    return this.place === 'gap' ? this.readGap(text) : this.readThoughts(text);
  }

  /** What is left when nothing follows. */
  end(): Parted {
    const held = this.held;
    this.held = '';
    return this.place === 'thoughts' ? { thinking: held, text: '' } : { thinking: '', text: held };
  }

  private readStart(text: string): Parted {
    const words = text.trimStart();
    if (words.startsWith(OPENING)) {
      this.place = 'thoughts';
      return this.readThoughts(words.slice(OPENING.length).trimStart());
    }
    // True for "<th", and also for an empty or blank text. Held with its white space, so an
    // ordinary answer loses nothing.
    if (OPENING.startsWith(words)) {
      this.held = text;
      return { thinking: '', text: '' };
    }
    this.place = 'answer';
    return { thinking: '', text };
  }

  private readThoughts(text: string): Parted {
    const [thinking = '', ...rest] = text.split(CLOSING);
    if (rest.length > 0) {
      this.place = 'gap';
      return { thinking, text: this.readGap(rest.join(CLOSING)).text };
    }
    // Of "so </th" only "so " is passed on; with "ink>Hi" next, the mark is whole and "Hi" becomes
    // the answer.
    const [mark = ''] = /<(?:\/(?:t(?:h(?:i(?:n(?:k)?)?)?)?)?)?$/.exec(text) ?? [];
    this.held = mark;
    return { thinking: text.slice(0, text.length - mark.length), text: '' };
  }

  private readGap(rest: string): Parted {
    const text = rest.trimStart();
    // Blank pieces stay in the gap, so line breaks after the closing mark are dropped even when
    // they come separately.
    if (text) this.place = 'answer';
    return { thinking: '', text };
  }
}
