import { placeOf } from '../editor/note/placeOf';
import { keepPastes } from '../ui/latePanel/earlyPastes';
import { InputMethodWord } from '../ui/latePanel/InputMethodWord';
import { ENTER, TAB } from '../ui/latePanel/keySigns';
import { letKeysAlong, putInFront } from '../ui/latePanel/keysAlong';
import { claimWords, type FormerWords } from '../ui/latePanel/relayWords';
import { isText } from '../utils/dom/leftText';

/** The editor needs as long in any case. */
const ANSWER_MS = 1000;

interface FirstWords {
  readonly area: HTMLTextAreaElement;
  readonly former: FormerWords;
}

/** What the user types for a note before its window is drawn. They stand in the page's own field, where they can be seen. */
export const firstWords = findFirstWords();

function findFirstWords(): FirstWords | undefined {
  const area = document.querySelector<HTMLTextAreaElement>('#first-words');
  const query = new URLSearchParams(location.search);
  if (!area || query.get('type') !== 'note') {
    area?.remove();
    return undefined;
  }
  keepFocus(area);
  const former = claimWords(placeOf(Number(query.get('noteId'))), ANSWER_MS);
  const inputMethod = new InputMethodWord(area);
  keepPastes(area);
  letKeysAlong(area);
  const takeIn = async (typed: string) => {
    if (typed === '') return '';
    await inputMethod.finish(); // A change of the text would end its word.
    putInFront(typed.replaceAll(ENTER, '\n').replaceAll(TAB, ''), area);
    return '';
  };
  return { area, former: { ...former, words: former.words.then(takeIn) } };
}

/** A window comes under the pointer, and a press that was meant for another one would end the typing. */
function keepFocus(area: HTMLTextAreaElement): void {
  const hold = (event: MouseEvent) => {
    if (!area.isConnected) window.removeEventListener('mousedown', hold, true);
    else if (document.activeElement === area && !isText(event.target as Element)) event.preventDefault();
  };
  window.addEventListener('mousedown', hold, true);
}
