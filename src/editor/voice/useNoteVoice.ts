import type { Editor } from '@tiptap/core';
import { useEffect, useLayoutEffect, useState } from 'react';
import type { NoteEditing } from '../note/NoteEditing';
import type { SourceText } from '../source/SourceText';
import { NoteVoice } from './NoteVoice';
import { type Spoken, toRichText } from './spoken';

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
        richText ? writeRichText(richText, spoken) : source.insertSpoken(spoken),
      ),
    [voice, source, richText],
  );
}

/** Words go below their recording, and all else behind the selection: what comes unasked, and late, replaces and parts nothing. */
export function writeRichText(editor: Editor, spoken: Spoken): boolean {
  // The editor of the note before lives a moment longer than it is shown.
  if (editor.isDestroyed || !editor.view.dom.isConnected) return false;
  const { $to } = editor.state.selection;
  const end = 'text' in spoken ? findEnd(editor, spoken.recording) : undefined;
  const content = toRichText(spoken);
  // Who is writing a sentence goes on with it.
  if (end !== undefined || $to.parent.content.size > 0) {
    const position = end ?? ($to.parent.isTextblock ? $to.after() : $to.pos);
    return editor.commands.insertContentAt(position, content, { updateSelection: false });
  }
  return editor
    .chain()
    .insertContentAt($to.pos, [content, { type: 'paragraph' }])
    .scrollIntoView()
    .run();
}

function findEnd(editor: Editor, recording: string | undefined): number | undefined {
  let end: number | undefined;
  editor.state.doc.descendants((node, position) => {
    if (recording && node.type.name === 'image' && node.attrs.src === recording)
      end ??= position + node.nodeSize;
  });
  return end;
}
