import { useEffect, useState } from 'react';
import { errorMessage } from '../../common/errorMessage';
import { setLanguage } from '../i18n/translate';
import { useStore } from '../store/useStore';
import { readWindowStart, StartFailure, type WindowStart } from './readWindowStart';
import { loadSettings } from './windowSettings';

type StartState =
  | { readonly phase: 'loading' }
  | { readonly phase: 'failed'; readonly message: string }
  | { readonly phase: 'ready'; readonly start: WindowStart };

/** Finds out what the window was opened for, and tells the core once it is there. */
export function useWindowStart(): StartState {
  const [state, setState] = useState<StartState>({ phase: 'loading' });

  useEffect(() => {
    prepare().then(
      (start) => setState({ phase: 'ready', start }),
      (error) => {
        console.error('独立窗口启动失败:', error);
        const message = errorMessage(error);
        setState({
          phase: 'failed',
          message: error instanceof StartFailure ? message : `初始化失败: ${message}`,
        });
      },
    );
  }, []);

  const isReady = state.phase === 'ready';
  useEffect(() => {
    if (isReady) appBridge.window.windowReady().catch((error) => console.error(error));
  }, [isReady]);
  return state;
}

async function prepare(): Promise<WindowStart> {
  const query = new URLSearchParams(location.search);
  const [start] = await Promise.all([readWindowStart(query, appBridge.window.getInitData), loadSettings()]);
  // Before the first text. A later change would leave the window half in each language.
  setLanguage(useStore.getState().language);
  return start;
}
