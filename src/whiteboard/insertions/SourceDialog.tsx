/*
 * A modal editor for source code, with room for a live preview beside the field. What is typed
 * lives in local state and reaches the preview with each change; submitting hands it to onSubmit,
 * and the dialog asks to be closed only once that promise has resolved. The busy flag locks the
 * field and the dialog's own close event meanwhile. A failure unlocks both and shows its message
 * below the text.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { type ComponentType, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { CODE_FONT } from '../../theme/codeFont';
import { DialogButtons } from '../../ui/DialogButtons';
import { useCloseOrAsk } from '../../ui/notify/closeOrAsk';
import { keepEvents } from '../../utils/dom/keepEvents';
import type { SourceDialogTexts } from './sourceDialogTexts';

interface SourceDialogProps {
  readonly texts: SourceDialogTexts;
  readonly initialSource?: string;
  /**
   * Given one, the dialog also grows from sm to md, to hold two columns.
   */
  readonly Preview?: ComponentType<{ readonly source: string }>;
  /** After a failure the dialog stays, with the source to be corrected. */
  readonly onSubmit: (source: string) => Promise<void>;
  readonly onClose: () => void;
}

/** Takes the code of a Mermaid diagram or of an SVG picture. */
export function SourceDialog({ texts, initialSource = '', Preview, onSubmit, onClose }: SourceDialogProps) {
  // The prop counts only at the first render. A later initialSource doesn't replace what has been
  // typed.
  const [source, setSource] = useState(initialSource);
  const [error, setError] = useState('');
  const [isBusy, setIsBusy] = useState(false);
  // Compared by value, so someone who has put the original text back counts as not having typed.
  const dismiss = useCloseOrAsk({ hasTyped: source !== initialSource, close: onClose });

  const submit = async () => {
    // Spaces and line breaks alone count as blank, yet onSubmit gets the source untrimmed.
    if (source.trim() === '') return setError(texts.whenBlank);
    setError('');
    setIsBusy(true);
    try {
      await onSubmit(source);
      // The busy flag stays set here. The dialog is rendered with a constant open, so it goes only
      // when its parent stops rendering it.
      onClose();
    } catch (failure) {
      console.error(texts.logLine, failure);
      // An empty message falls through to the general text, or no alert would appear.
      setError(errorMessage(failure) || texts.failure);
      setIsBusy(false);
    }
  };

  return (
    <Dialog
      {...keepEvents}
      open
      fullWidth
      maxWidth={Preview ? 'md' : 'sm'}
      onClose={isBusy ? undefined : dismiss}
    >
      <DialogTitle>{texts.title}</DialogTitle>
      <DialogContent>
        <Typography variant="body2" color="textSecondary" sx={{ marginBottom: 2 }}>
          {texts.description}
        </Typography>
        <Box
          sx={{ display: 'grid', gap: 2, gridAutoColumns: 'minmax(0, 1fr)', gridAutoFlow: { md: 'column' } }}
        >
          <TextField
            autoFocus
            multiline
            rows={14}
            value={source}
            disabled={isBusy}
            placeholder={texts.placeholder}
            onChange={(event) => setSource(event.target.value)}
            slotProps={{ htmlInput: { 'aria-label': texts.title, spellCheck: false } }}
            sx={{ '& .MuiInputBase-root': codeSx }}
          />
          {Preview && <Preview source={source} />}
        </Box>
        {error && (
          <Alert severity="error" sx={{ marginTop: 2, whiteSpace: 'pre-wrap', userSelect: 'text' }}>
            {error}
          </Alert>
        )}
      </DialogContent>
      <DialogButtons onCancel={onClose} isBusy={isBusy} onClick={submit}>
        {isBusy ? texts.busyLabel : texts.submitLabel}
      </DialogButtons>
    </Dialog>
  );
}

const codeSx = {
  fontFamily: CODE_FONT,
  fontSize: '12.5px',
  lineHeight: 1.6,
};
