/**
 * Sets both ends of the selection behind the last character; null does nothing.
 */
export function putCaretAtEnd(field: HTMLInputElement | HTMLTextAreaElement | null): void {
  field?.setSelectionRange(field.value.length, field.value.length);
}
