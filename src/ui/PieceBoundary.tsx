/*
 * Keeps an error or a pending load inside one part of the window. While children load, Suspense
 * shows the fallback; when one throws, a message with a retry button takes their place. Retrying
 * clears the flag, which mounts the children anew, so their earlier state is gone.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { Component, type ReactNode, Suspense } from 'react';
import { useI18n } from '../i18n/translate';
import { forgetFailures } from '../utils/lazily';

interface PieceBoundaryProps {
  /** Shown while the piece is being loaded. */
  readonly fallback?: ReactNode;
  readonly children?: ReactNode;
}

/** Around each piece of the window: one that is still loading, or fails, leaves the others as they are. */
export class PieceBoundary extends Component<PieceBoundaryProps, { readonly hasFailed: boolean }> {
  override state = { hasFailed: false };

  /**
   * React calls this while rendering after an error, so it may only return the new state; side
   * effects belong in componentDidCatch.
   */
  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch() {
    // Runs as the message appears, thus before anybody can press retry, so that the next attempt
    // loads the code again instead of meeting the old failure.
    forgetFailures();
  }

  override render() {
    if (this.state.hasFailed) return <Failure onRetry={() => this.setState({ hasFailed: false })} />;
    return <Suspense fallback={this.props.fallback}>{this.props.children}</Suspense>;
  }
}

const TEXTS = {
  'zh-CN': { failure: '这里出错了，其他部分可以照常使用', retry: '重试' },
  'en-US': { failure: 'Something went wrong here. Everything else goes on working.', retry: 'Try again' },
};

function Failure({ onRetry }: { readonly onRetry: () => void }) {
  const { failure, retry } = TEXTS[useI18n().language];
  return (
    <Box role="alert" sx={failureSx}>
      {failure}
      <Button size="small" onClick={onRetry}>
        {retry}
      </Button>
    </Box>
  );
}

const failureSx = {
  flex: 1,
  height: '100%',
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  gap: '8px',
  padding: '12px',
  textAlign: 'center',
  color: 'text.secondary',
} as const;
