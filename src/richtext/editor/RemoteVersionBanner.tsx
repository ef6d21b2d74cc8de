/*
 * Shows a bar with two choices as long as the store holds a pending text, and nothing otherwise.
 * Neither button hides it: the bar goes when the called method sets pendingRemote back to null.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useStore } from 'zustand';
import type { StoreApi } from 'zustand/vanilla';

/**
 * MarkdownSync fits this shape. Both methods are handed to the buttons without their object, so
 * they must be bound, as its arrow fields are.
 */
interface RemoteText {
  readonly store: StoreApi<{ readonly pendingRemote: string | null }>;
  readonly applyRemote: () => unknown;
  readonly ignoreRemote: () => void;
}

/** Offers the text that has come from elsewhere while the user was writing. */
export function RemoteVersionBanner({ sync }: { readonly sync: RemoteText }) {
  // Compared with null, as an empty text from outside is waiting too. One pending text replacing
  // another leaves this true and draws nothing anew.
  const isWaiting = useStore(sync.store, ({ pendingRemote }) => pendingRemote !== null);
  if (!isWaiting) return null;
  return (
    <Alert
      severity="info"
      onMouseDown={(event) => event.preventDefault() /* the caret stays in the text */}
      action={
        <>
          <Button size="small" onClick={sync.applyRemote}>
            应用
          </Button>
          <Button size="small" onClick={sync.ignoreRemote} sx={{ color: 'text.secondary' }}>
            忽略
          </Button>
        </>
      }
      sx={{
        flex: 'none',
        alignItems: 'center',
        margin: '4px 16px',
        paddingBlock: 0,
        '& .MuiAlert-message': {
          display: 'flex',
          flexWrap: 'wrap',
          alignItems: 'baseline',
          columnGap: '8px',
        },
        '& .MuiAlert-action': { padding: '0 0 0 16px' },
      }}
    >
      远端有新版本，未合并到当前编辑
      <Typography component="span" variant="caption" color="textSecondary">
        忽略后会被当前编辑替换，只留在「历史版本」中
      </Typography>
    </Alert>
  );
}
