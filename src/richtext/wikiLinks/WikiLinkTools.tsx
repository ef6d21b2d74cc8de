/*
 * Connects the wiki link state in an editor's storage with the titles of the notes. The state
 * tells whether titles are needed; once they are, they go to the suggestion menu and into a test
 * for link targets, which is put back into the same store. A chosen title or a closed menu goes
 * back to the editor as a change of its own.
 */
import type { Editor } from '@tiptap/core';
import { memo, useLayoutEffect, useMemo } from 'react';
import { useStore } from 'zustand';
import { createTitleLookup, parseWikiLinkTarget } from '../../../common/markdown/wikiLinks';
import { readLinkText } from '../../markdown/links/readLinkText';
import { useLinkGraphStore } from '../../store/linkGraphStore';
import { useAllNotes } from '../../store/useAllNotes';
import { CLOSES_SUGGESTIONS } from '../extensions/typedQuery';
import { WikiLinkSuggestionMenu } from './WikiLinkSuggestionMenu';
import { completeWikiLink } from './wikiLinkSuggestion';

/** Brings the titles of the notes into an editor: as suggestions, and as the look of links that lead nowhere. */
export const WikiLinkTools = memo(function WikiLinkTools({ editor }: { readonly editor: Editor }) {
  const { store } = editor.storage.wikiLink;
  const suggestion = useStore(store, (state) => state.suggestion);
  // With no link in the text and no open suggestion, titles stay undefined and the effect below
  // does nothing.
  const isWanted = useStore(store, (state) => state.hasLinks) || suggestion.open;
  const titles = useTitles(isWanted);

  useLayoutEffect(() => {
    if (!titles) return;
    const isTitle = createTitleLookup(titles);
    const isTargetExists = (link: string) => isTitle(parseWikiLinkTarget(link, isTitle).target);
    // Readers of the store get the new test from here on. Links already in the page are marked by
    // the loop, before the browser paints.
    store.setState({ isTargetExists });
    for (const link of editor.view.dom.querySelectorAll<HTMLElement>('a[data-wiki-target]')) {
      link.classList.toggle('markdown-wiki-link-not-found', !isTargetExists(readLinkText(link)));
    }
  }, [editor, store, titles]);

  return (
    <WikiLinkSuggestionMenu
      state={suggestion}
      allTitles={titles ?? []}
      onSelect={(title) => suggestion.open && completeWikiLink(editor, suggestion.range, title)}
      onClose={() => editor.view.dispatch(editor.state.tr.setMeta(CLOSES_SUGGESTIONS, true))}
    />
  );
});

/** The link index is at hand at once, but only the main window has it. */
function useTitles(isWanted: boolean): readonly string[] | undefined {
  const indexed = useLinkGraphStore((graph) => graph.titleById);
  const notes = useAllNotes(isWanted);
  return useMemo(() => {
    if (!isWanted) return undefined;
    // The set offers a title once even if both sources have it. Index titles A and B with note
    // titles " B " and none give A and B, as the empty one is dropped.
    const titles = new Set([...indexed.values(), ...notes.map(({ title }) => title?.trim() ?? '')]);
    titles.delete('');
    return [...titles];
  }, [isWanted, indexed, notes]);
}
