/** Sent on the window around the write that turns a whiteboard into Markdown. Its editor then leaves without saving. */
export const TYPE_CONVERTING_EVENT = 'whiteboard-type-converting';

export interface TypeConverting {
  readonly noteId: string | number;
  readonly active: boolean;
}

declare global {
  interface WindowEventMap {
    [TYPE_CONVERTING_EVENT]: CustomEvent<TypeConverting>;
  }
}
