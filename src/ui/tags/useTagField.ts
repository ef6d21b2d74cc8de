import { type FocusEvent, type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { isGivenBack, rememberFocus } from '../../utils/dom/rememberFocus';
import { COMMA, joinTags, LEADING_HASH, parseTags, validateTagList } from '../../utils/notes/tags';
import { notifyWithAction } from '../notify/notify';
import { type GetTagSuggestions, useTagSuggestions } from './useTagSuggestions';

interface TagFieldInput {
  readonly value: string | readonly string[];
  readonly onChange?: (tags: string) => void;
  readonly disabled: boolean;
  readonly maxTags: number;
  readonly showSuggestions: boolean;
  readonly getSuggestions?: GetTagSuggestions;
}

/** Stands for no highlighted suggestion. */
const NONE = -1;
/** What a field for tags holds, and what typing in it does. */
export function useTagField({
  value,
  onChange,
  disabled,
  maxTags,
  showSuggestions,
  getSuggestions,
}: TagFieldInput) {
  const input = useRef<HTMLInputElement>(null);
  const giveFocusBack = useRef(() => {});
  const [tags, setTags] = useTagList(value);
  const latest = useRef(tags);
  useEffect(() => {
    const field = input.current;
    // A new tag can push the caret out of a field of one line.
    if (tags.length > latest.current.length && field === document.activeElement)
      field?.scrollIntoView?.({ block: 'nearest' });
    latest.current = tags;
  }, [tags]);
  const [text, setText] = useState('');
  const [isListWanted, setIsListWanted] = useState(false);
  const [highlighted, setHighlighted] = useState(NONE);

  const isFull = tags.length >= maxTags;
  // A field that is switched off loses the focus without an event.
  if (isListWanted && (disabled || isFull)) setIsListWanted(false);
  const isAsking = showSuggestions && isListWanted;
  const known = useTagSuggestions({
    text,
    isWanted: isAsking,
    tags,
    getSuggestions,
    onArrival: () => setHighlighted(NONE),
  });
  const suggestions = isAsking ? known.filter((name) => !tags.includes(name)) : [];

  const showList = () => setIsListWanted(true);
  const change = (next: readonly string[]) => {
    setTags(next);
    onChange?.(joinTags(next));
  };
  const setSearch = (next: string) => {
    setText(next);
    setHighlighted(NONE);
  };
  const add = (names: readonly string[]) => {
    setSearch('');
    const next = [...new Set([...tags, ...validateTagList(names).validTags])];
    if (next.length > tags.length && next.length <= maxTags) change(next);
  };

  const keys: Readonly<Record<string, (event: KeyboardEvent) => void>> = {
    Enter: (event) => {
      event.preventDefault();
      add([suggestions[highlighted] ?? text]);
    },
    ArrowDown: (event) => {
      event.preventDefault();
      setHighlighted(Math.min(highlighted + 1, suggestions.length - 1));
    },
    ArrowUp: (event) => {
      event.preventDefault();
      setHighlighted(Math.max(highlighted - 1, NONE));
    },
    Escape: () => {
      setHighlighted(NONE);
      input.current?.blur();
      giveFocusBack.current();
    },
    Backspace: ({ repeat }) => {
      // Whoever holds the key means the letters.
      if (text === '' && !repeat && tags.length > 0) change(tags.slice(0, -1));
    },
  };

  return {
    input,
    tags,
    text,
    isFull,
    /** The suggestions with those that were chosen since they came. */
    known,
    /** None while they aren't to be seen. */
    suggestions,
    highlighted: suggestions[highlighted],
    add,
    /** Takes as many of the names as fit, where typing too many takes none. */
    merge: (names: readonly string[]) => {
      const all = [...new Set([...tags, ...validateTagList(names).validTags])];
      change(all.slice(0, Math.max(maxTags, tags.length)));
    },
    enter: ({ relatedTarget }: FocusEvent) => {
      if (isGivenBack()) return;
      giveFocusBack.current = rememberFocus(relatedTarget instanceof Element ? relatedTarget : null);
      showList();
    },
    leave: () => setIsListWanted(false),
    showList,
    type: (next: string) => {
      showList();
      const names = next.split(COMMA).map((name) => name.replace(LEADING_HASH, ''));
      if (names.length > 1) add(names);
      else setSearch(names.join());
    },
    press: (event: KeyboardEvent) => {
      if (!isImeComposing(event)) keys[event.key]?.(event);
    },
    remove: (tag: string) => change(tags.filter((other) => other !== tag)),
    clear: () => {
      // At once, because a full field can't take the focus.
      flushSync(() => change([]));
      input.current?.focus();
      const bringBack = () => change([...new Set([...tags, ...latest.current])].slice(0, maxTags));
      notifyWithAction('已清空标签', { label: '撤销', onClick: bringBack });
    },
  };
}

/** The tags of the field follow those of its host. */
function useTagList(value: unknown) {
  const given = joinTags(parseTags(value));
  const [last, setLast] = useState(given);
  const [tags, setTags] = useState(() => readTags(given));
  if (last !== given) {
    setLast(given);
    setTags(readTags(given));
  }
  return [tags, setTags] as const;
}

const readTags = (text: string): readonly string[] => [...new Set(parseTags(text))];
