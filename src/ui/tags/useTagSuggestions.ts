import { useEffect, useEffectEvent, useState } from 'react';
import { invokeChannel } from '../../api/bridge';
import { normalizeTagSuggestions } from '../../utils/notes/tags';

/** Answers a list of names, or an envelope that holds one. */
export type GetTagSuggestions = (query: string) => unknown;

const TYPING_PAUSE_MS = 250;
const MAX_SUGGESTIONS = 12;

interface SuggestionWish {
  readonly text: string;
  readonly isWanted: boolean;
  /** Those that are there when the list comes aren't offered again. */
  readonly tags: readonly string[];
  /** Asks the tags of the program when missing. */
  readonly getSuggestions?: GetTagSuggestions;
  readonly onArrival: () => void;
}

/** The names that go with what is typed, the most used ones while nothing is. */
export function useTagSuggestions({
  text,
  isWanted,
  tags,
  getSuggestions = askCore,
  onArrival,
}: SuggestionWish): readonly string[] {
  const [names, setNames] = useState<readonly string[]>([]);
  const [former, setFormer] = useState(tags);
  const stillThere = former.filter((name) => tags.includes(name));
  if (stillThere.length < former.length) setFormer(stillThere);
  const query = text.trim();

  const ask = useEffectEvent(async () => getSuggestions(query));
  const show = useEffectEvent((answer: unknown) => {
    setNames(normalizeTagSuggestions(answer));
    setFormer(tags);
    onArrival();
  });
  useEffect(() => {
    if (!isWanted) return;
    let isCurrent = true;
    const load = async () => {
      const answer = await ask().catch((error) => {
        console.error('[TagInput] fetch suggestions failed', error);
        return [];
      });
      if (isCurrent) show(answer);
    };
    const timer = setTimeout(load, query === '' ? 0 : TYPING_PAUSE_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [query, isWanted]);

  return names.filter((name) => !former.includes(name));
}

async function askCore(query: string): Promise<readonly string[]> {
  // The most used ones are only as right as the counts.
  if (query === '') await invokeChannel('tag:recalculate-usage');
  return invokeChannel('tag:get-suggestions', query, MAX_SUGGESTIONS);
}
