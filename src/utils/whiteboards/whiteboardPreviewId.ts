interface NamedNote {
  readonly id?: string | number | null;
  readonly sync_id?: string | null;
  readonly syncId?: string | null;
}

/** Names the preview of a whiteboard, `images/whiteboard-preview/<id>.png`. Empty for a note without any id. */
export function whiteboardPreviewId({ sync_id, syncId, id }: NamedNote): string {
  return String(sync_id || syncId || id || '').trim();
}
