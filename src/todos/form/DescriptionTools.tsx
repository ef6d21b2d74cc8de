import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import type { Editor } from '@tiptap/core';
import { type ChangeEvent, useRef } from 'react';
import { BoldIcon, LinkIcon, PictureIcon } from '../../icons/commandIcons';
import { ListIcon } from '../../icons/widgetIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';

interface DescriptionToolsProps {
  /** None until it is loaded. */
  readonly editor: Editor | null;
  /** The tools work at the caret, and not on chosen blocks. */
  readonly disabled: boolean;
  readonly onPictures: (files: readonly File[]) => void;
  readonly onLinkNote: () => void;
}

/** The small bar under the description of a todo. */
export function DescriptionTools({ editor, disabled, onPictures, onLinkNote }: DescriptionToolsProps) {
  const chooser = useRef<HTMLInputElement>(null);
  const takeFiles = ({ target }: ChangeEvent<HTMLInputElement>) => {
    onPictures([...(target.files ?? [])]);
    target.value = ''; // or the same file couldn't be chosen again
  };
  const tool = { disabled: !editor || disabled, stopDrag: false };

  return (
    <Box
      onMouseDown={(event) => event.preventDefault()} // the selection stays in the text
      sx={{ display: 'flex', alignItems: 'center', gap: '2px', padding: '2px 6px 4px' }}
    >
      <input ref={chooser} hidden multiple type="file" accept="image/*" onChange={takeFiles} />
      <CompactIconButton {...tool} title="添加图片" onClick={() => chooser.current?.click()}>
        <PictureIcon />
      </CompactIconButton>
      <CompactIconButton {...tool} title="加粗" onClick={() => editor?.chain().focus().toggleBold().run()}>
        <BoldIcon />
      </CompactIconButton>
      <CompactIconButton
        {...tool}
        title="列表"
        onClick={() => editor?.chain().focus().toggleBulletList().run()}
      >
        <ListIcon />
      </CompactIconButton>
      <Button
        size="small"
        disabled={!editor}
        startIcon={<LinkIcon />}
        onClick={onLinkNote}
        sx={{ marginLeft: 'auto', fontSize: '12px', color: 'text.secondary' }}
      >
        关联笔记
      </Button>
    </Box>
  );
}
