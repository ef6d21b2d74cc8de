import type { MarkdownIt, StateCore, Token } from 'markdown-it';
import { CALLOUT_BOX_END, openCalloutBox } from './calloutBox';
import type { ClassOption } from './classOption';

/** The title is set off by a blank; text right behind the bracket belongs to the body. A sign there means "can be folded". */
const MARKER = /^\[!(\w+)\](?:[-+](?!\S))?(?:[ \t\u00a0]+([^\n]*))?/;

/** A quote that begins with `[!type] title` */
export function calloutPlugin(md: MarkdownIt, { className = 'markdown-callout' }: ClassOption = {}): void {
  md.core.ruler.after('block', 'zezar_callouts', (state) => {
    state.tokens = markCallouts(state.tokens);
  });
  md.renderer.rules.callout_open = (tokens, index, _options, env) =>
    openCalloutBox(
      md,
      {
        className,
        type: tokens[index]?.info ?? '',
        title: tokens[index]?.content ?? '',
        isEmpty: tokens[index + 1]?.type === 'callout_close',
      },
      env,
    );
  md.renderer.rules.callout_close = () => CALLOUT_BOX_END;
}

/** Takes the markers out of the text, before it is read for the markup inside. */
function markCallouts(tokens: StateCore['tokens']): Token[] {
  const marked: Token[] = [];
  const openQuotes: { readonly isCallout: boolean }[] = [];
  for (let index = 0; index < tokens.length; index++) {
    const token = tokens[index];
    if (!token) break;
    marked.push(token);
    if (token.type === 'blockquote_close' && openQuotes.pop()?.isCallout) token.type = 'callout_close';
    if (token.type !== 'blockquote_open') continue;

    const text = tokens[index + 1]?.type === 'paragraph_open' ? tokens[index + 2] : undefined;
    const match = text && MARKER.exec(text.content);
    openQuotes.push({ isCallout: Boolean(match) });
    if (!text || !match) continue;
    const [marker, type = '', title = ''] = match;
    token.type = 'callout_open';
    token.info = type.toLowerCase();
    token.content = title.trim();
    text.content = text.content.slice(marker.length).trim();
    // Behind the marker's paragraph, with its three tokens.
    if (!text.content) index += 3;
  }
  return marked;
}
