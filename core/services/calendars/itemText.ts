/** An item can't hold control characters, and a single one would spoil the server's list of the whole calendar. */
export function toItemText(text: string | null): string {
  return (text ?? '').replace(/\r\n?/g, '\n').replace(/(?![\n\t])\p{Cc}/gu, '');
}
