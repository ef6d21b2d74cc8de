/*
 * Shows the note picker dialog in three variants, with a button for each. A button puts its name
 * into one shared state, which opens the dialog of that name, and closing clears the state, so at
 * most one is open at a time.
 */
import Button from '@mui/material/Button';
import { useState } from 'react';
import { NotePickerDialog, type NotePickerDialogProps } from '../ui/notePicker/NotePickerDialog';
import { notifySuccess } from '../ui/notify/notify';
import { Section } from './Section';

/**
 * The name is both the React key and the open state, so it must be unique.
 */
const KINDS: readonly (readonly [name: string, props: Partial<NotePickerDialogProps>])[] = [
  ['Note', {}],
  ['Note or a new one', { allowCreate: true, title: '关联笔记', confirmText: '关联' }],
  ['Whiteboard', { whiteboards: true }],
];

export function NotePickerSamples() {
  const [opened, setOpened] = useState<string>();
  return (
    <Section title="Note picker">
      {KINDS.map(([name, props]) => (
        <div key={name}>
          <Button variant="outlined" onClick={() => setOpened(name)}>
            {name}
          </Button>
          <NotePickerDialog
            {...props}
            open={opened === name}
            onClose={() => setOpened(undefined)}
            onSelect={(note) => notifySuccess(note.title)}
          />
        </div>
      ))}
    </Section>
  );
}
