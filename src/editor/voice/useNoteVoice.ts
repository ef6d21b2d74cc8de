import type { Editor } from '@tiptap/core';
import { useEffect, useLayoutEffect, useState } from 'react';
import { insertTranscript } from '../../richtext/views/media/insertTranscript';
import type { NoteEditing } from '../note/NoteEditing';
import type { SourceText } from '../source/SourceText';
import { NoteVoice } from './NoteVoice';
import { type Spoken, toMarkdown, toRichText } from './spoken';

/** Recording for as long as the editor is open, over any change of note. */
export function useNoteVoice(editing: NoteEditing): NoteVoice {
  const [voice] = useState(() => new NoteVoice(editing));
  useEffect(() => voice.mount(), [voice]);
  return voice;
}

/** Lets recordings come in at the caret: of the rich text where there is one, else of the source. */
export function useVoiceAtCaret(voice: NoteVoice, source: SourceText, richText: Editor | null): void {
  useLayoutEffect(
    () =>
      voice.followCaret((spoken) =>
        richText ? writeRichText(richText, spoken) : source.insertAtCaret(toMarkdown(spoken)),
      ),
    [voice, source, richText],
  );
}

/** Behind the selection: what comes unasked, and late, replaces nothing. */
export function writeRichText(editor: Editor, spoken: Spoken): boolean {
  // The editor of the note before lives a moment longer than it is shown.
  if (editor.isDestroyed || !editor.view.dom.isConnected) return false;
  if ('text' in spoken) {
    const end = findEnd(editor, spoken.recording);
    if (end !== undefined) return insertTranscript(editor, end, spoken.text);
  }
  return editor.chain().insertContentAt(editor.state.selection.to, toRichText(spoken)).scrollIntoView().run();
}

function findEnd(editor: Editor, recording: string | undefined): number | undefined {
  let end: number | undefined;
  editor.state.doc.descendants((node, position) => {
    if (recording && node.type.name === 'image' && node.attrs.src === recording)
      end ??= position + node.nodeSize;
  });
  return end;
}
