/*
 * Chooses what fills the middle of the window from the state in the editing store: a spinner, a
 * failure with a retry, the whiteboard, or text with its preview. Loading is asked first, then
 * failure, and only then is the format looked at. Both kinds of body sit in one Suspense, so code
 * still being fetched shows the same spinner as a file being read.
 */
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { type MouseEventHandler, Suspense, useState } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import type { ExternalFile } from '../../../common/types/files/externalFile';
import { lazily } from '../../utils/lazily';
import { Screen } from '../screens';
import type { ExternalFileEditing } from './ExternalFileEditing';
import { isSlowToRead } from './labels';
import { FilePreview, FileTextArea } from './textBodies';

const FileCanvas = lazily(() => import('./FileCanvas'), 'FileCanvas');

interface FileBodyProps {
  readonly editing: ExternalFileEditing;
  readonly onContextMenu: MouseEventHandler;
}

export function FileBody({ editing, onContextMenu }: FileBodyProps) {
  // The selector builds a new object at each call, so it needs the shallow comparison to count as
  // unchanged. The editor text is left out on purpose of this list: typing does not render the
  // body again.
  const { file, isLoading, loadError, mode, previewText } = useStore(
    editing.store,
    useShallow(({ file, isLoading, loadError, mode, previewText }) => ({
      file,
      isLoading,
      loadError,
      mode,
      previewText,
    })),
  );

  // A reread keeps the old file in the store, so this test must come first. It also takes the body
  // down, and the whiteboard is then made anew with the fresh scene.
  if (isLoading) return <Waiting hint={isSlowToRead(editing.path) ? '正在解析文档…' : undefined} />;
  if (loadError || !file) return <LoadFailure message={loadError} onRetry={() => void editing.load()} />;
  return (
    <Suspense fallback={<Waiting />}>
      {file.format === 'whiteboard' ? (
        <FileCanvas editing={editing} scene={file.whiteboard} editable={mode === 'edit'} />
      ) : (
        <TextBody
          editing={editing}
          file={file}
          isEdited={mode === 'edit'}
          previewText={previewText}
          onContextMenu={onContextMenu}
        />
      )}
    </Suspense>
  );
}

interface TextBodyProps extends FileBodyProps {
  readonly file: ExternalFile;
  readonly isEdited: boolean;
  readonly previewText: string;
}

/** Once it was edited, the text stays behind its preview, with its caret and all that can be undone. */
function TextBody({ editing, file, isEdited, previewText, onContextMenu }: TextBodyProps) {
  const [wasEdited, setWasEdited] = useState(isEdited);
  // Setting state while rendering makes React start this component over at once; the guard on
  // wasEdited keeps that from looping. Opened in preview, there is no text area; after 编辑 and back
  // to 预览 it is still mounted, with isShown false.
  if (isEdited && !wasEdited) setWasEdited(true);
  return (
    <>
      {wasEdited && (
        <FileTextArea
          editing={editing}
          isPlain={file.format === 'text'}
          isShown={isEdited}
          onContextMenu={onContextMenu}
        />
      )}
      {!isEdited && <FilePreview file={file} text={previewText} onContextMenu={onContextMenu} />}
    </>
  );
}

/**
 * Without a hint the screen is marked as delayed; with one, as for a document slow to parse, it is
 * not.
 */
function Waiting({ hint }: { readonly hint?: string }) {
  return (
    <Screen isDelayed={!hint}>
      <CircularProgress size={28} />
      {hint && <Typography variant="body2">{hint}</Typography>}
    </Screen>
  );
}

function LoadFailure({ message, onRetry }: { readonly message: string; readonly onRetry: () => void }) {
  return (
    <Screen>
      <Typography component="h1" color="textPrimary" sx={{ fontSize: '16px', fontWeight: 600 }}>
        无法打开这个文件
      </Typography>
      <Typography variant="body2" sx={{ maxWidth: '520px', overflowWrap: 'anywhere' }}>
        {message}
      </Typography>
      <Button variant="outlined" size="small" onClick={onRetry} sx={{ marginTop: '6px' }}>
        重试
      </Button>
    </Screen>
  );
}
