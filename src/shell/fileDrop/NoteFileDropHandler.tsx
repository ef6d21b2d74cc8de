import ButtonBase from '@mui/material/ButtonBase';
import Tooltip from '@mui/material/Tooltip';
import { useRef } from 'react';
import { FileIcon } from '../../icons/composerIcons';
import { useAcceptList, useNoteFileImport } from './useNoteFileImport';

/** Turns files into notes: those that are dropped on the window, and those that are chosen with its button. */
export function NoteFileDropHandler() {
  const input = useRef<HTMLInputElement>(null);
  const accept = useAcceptList();
  const importFiles = useNoteFileImport();

  return (
    <>
      <input
        ref={input}
        type="file"
        hidden
        multiple
        accept={accept}
        onChange={({ target }) => {
          void importFiles([...(target.files ?? [])]);
          target.value = ''; // or the same file, chosen again, would be no change
        }}
      />
      <Tooltip title="打开文件，保存为笔记">
        <ButtonBase disableRipple aria-label="打开文件" onClick={() => input.current?.click()} sx={buttonSx}>
          <FileIcon />
        </ButtonBase>
      </Tooltip>
    </>
  );
}

const buttonSx = {
  width: '28px',
  height: '28px',
  borderRadius: '7px',
  color: 'text.secondary',
  opacity: 0.58,
  transition: 'opacity 160ms ease',
  '&:hover, &.Mui-focusVisible': { opacity: 1 },
  '& svg': { fontSize: '16px' },
} as const;
