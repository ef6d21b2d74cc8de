import Alert from '@mui/material/Alert';
import Snackbar from '@mui/material/Snackbar';
import { useStore } from 'zustand';
import { CORNER_TOAST } from '../../ui/notify/toasts';
import type { NoteEditing } from '../note/NoteEditing';

const SHOWN_MS = 5000;

/** Tells why the note could not be saved. */
export function SaveFailure({ editing }: { readonly editing: NoteEditing }) {
  const reason = useStore(editing.store, (state) => state.saveError);
  if (reason === null) return null;
  return (
    <Snackbar
      open
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      autoHideDuration={SHOWN_MS}
      // Makes room for the notice of what was done in spite of it.
      sx={{
        transition: 'margin 200ms',
        [`body:has(.${CORNER_TOAST}) &`]: { marginBottom: '60px' },
      }}
      onClose={(_event, cause) => cause !== 'clickaway' && editing.forgetFailure()}
    >
      <Alert variant="filled" severity="error" onClose={editing.forgetFailure}>
        {reason}
      </Alert>
    </Snackbar>
  );
}
