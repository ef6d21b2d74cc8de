const LINE_PREFIXES = /^(?:#{1,6} |> ?|[-*] )*(?:\d+\. )?/gm;
const MARKS = /\*\*|~~|==|\+\+|[*`]/g;

/** The selected text without marks, and its lines as plain ones. */
export function clearMarkdownFormat(selected: string): string {
  // Prefixes first, because a star may be either.
  return selected.replace(LINE_PREFIXES, '').replace(MARKS, '');
}
