/** Notices where a JSON object that comes in pieces ends. To parse all of a long one with each piece takes minutes. */
export class ObjectEnd {
  /** Nothing but white space has come since its last brace. */
  isReached = false;

  private depth = 0;
  private isInText = false;
  private isEscaped = false;

  read(piece: string): void {
    for (const sign of piece) {
      if (this.isInText) this.readText(sign);
      else if (sign.trim()) this.readStructure(sign);
    }
  }

  private readText(sign: string): void {
    if (sign === '"' && !this.isEscaped) this.isInText = false;
    this.isEscaped = sign === '\\' && !this.isEscaped;
  }

  private readStructure(sign: string): void {
    this.isInText = sign === '"';
    if (sign === '{' || sign === '[') this.depth++;
    if (sign === '}' || sign === ']') this.depth--;
    this.isReached = sign === '}' && this.depth === 0;
  }
}
