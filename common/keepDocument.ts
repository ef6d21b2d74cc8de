interface Tag {
  getAttribute(name: string): string | null;
}

/** What a `submit` event tells, also one in a frame, whose elements are of its own classes. */
interface Sending {
  readonly target: unknown;
  readonly submitter: Tag | null;
  preventDefault(): void;
}

/** Sending a form would put another page in place of its document. One in a dialog may only close that. */
export function keepDocument(event: Sending): void {
  // By attributes, since a field called "method" hides the form's own.
  const method = event.submitter?.getAttribute('formmethod') ?? (event.target as Tag).getAttribute('method');
  if (method?.toLowerCase() !== 'dialog') event.preventDefault();
}
