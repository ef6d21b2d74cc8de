/*
 * Offers the choice between the two note types as a small segmented control, passing the caller's
 * ref, value, iconOnly and onChange straight through.
 */
import type { Ref } from 'react';
import type { NoteType } from '../../../common/types/notes/note';
import { ZezarNoteIcon, ZezarWhiteboardIcon } from '../../icons/appIcons';
import { SegmentedControl } from '../../ui/SegmentedControl';

/**
 * Declared as const so that each value keeps its literal type instead of widening to string.
 */
const TYPES = [
  { value: 'markdown', label: 'Markdown', icon: ZezarNoteIcon },
  { value: 'whiteboard', label: '画布', icon: ZezarWhiteboardIcon },
] as const;

interface TypeSwitchProps {
  readonly ref: Ref<HTMLDivElement>;
  readonly value: NoteType;
  readonly iconOnly: boolean;
  readonly onChange: (type: NoteType) => void;
}

export function TypeSwitch(props: TypeSwitchProps) {
  return (
    <SegmentedControl
      {...props}
      size="small"
      ariaLabel="笔记类型"
      options={TYPES}
      sx={{ marginRight: '4px' }}
    />
  );
}
