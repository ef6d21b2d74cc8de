import type { AnyExtension } from '@tiptap/core';
import { DOMSerializer, type Mark } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import type { MarkView } from '@tiptap/pm/view';
import { createStore, type StoreApi } from 'zustand/vanilla';
import { WikiLink } from '../schema/wikiLink';
import { rescanPlugin } from './rescanWikiLinks';
import { type SuggestionState, wikiLinkSuggestion } from './wikiLinkSuggestion';

/** What an editor and its `WikiLinkTools` tell each other. */
interface WikiLinkState {
  readonly suggestion: SuggestionState;
  /** Until a link has been shown, nobody needs the titles of all notes. */
  readonly hasLinks: boolean;
  readonly isTargetExists?: (link: string) => boolean;
}

declare module '@tiptap/core' {
  interface Storage {
    wikiLink: { readonly store: StoreApi<WikiLinkState> };
  }
}

/** Wiki links for one editor. */
export function wikiLinkExtensions(): AnyExtension[] {
  const store = createStore<WikiLinkState>(() => ({ suggestion: { open: false }, hasLinks: false }));
  const wikiLink = (mark: Mark) => {
    if (!store.getState().hasLinks) store.setState({ hasLinks: true });
    return showLink(mark);
  };
  return [
    WikiLink.extend({
      addStorage: () => ({ store }),
      addProseMirrorPlugins() {
        return [rescanPlugin(this.editor, this.type), new Plugin({ props: { markViews: { wikiLink } } })];
      },
    }).configure({ isTargetExists: (link) => store.getState().isTargetExists?.(link) ?? true }),
    wikiLinkSuggestion.configure({ onStateChange: (suggestion) => store.setState({ suggestion }) }),
  ];
}

/** The class of a link changes when notes come and go. The editor must not take that for typing. */
function showLink(mark: Mark): MarkView {
  const element = DOMSerializer.renderSpec(document, mark.type.spec.toDOM?.(mark, true) ?? ['a', 0]);
  return { ...element, ignoreMutation: ({ type }) => type === 'attributes' };
}
