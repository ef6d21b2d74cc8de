/*
 * Sets up what a secondary window needs around its content: theme, editor preferences, settings,
 * keys and the AI sessions. It then draws the window if a bridge is found, and otherwise a screen
 * saying that it runs in the desktop app alone.
 */
import { useEffect } from 'react';
import { findBridge } from '../api/bridge';
import { useAiSessionSync } from '../store/useAiSessionSync';
import { useStore } from '../store/useStore';
import { PageTheme } from '../theme/PageTheme';
import { useColorMode } from '../theme/useColorMode';
import { useEditorPrefsCss } from '../theme/useEditorPrefsCss';
import { ErrorProvider } from '../ui/notify/ErrorProvider';
import { followMainWindowKeys } from './mainWindowKeys';
import { StandaloneWindow } from './StandaloneWindow';
import { FailureScreen } from './screens';
import { followSettings } from './windowSettings';

/** The page of every secondary window. */
export function StandaloneApp() {
  const mode = useColorMode();
  const primaryColor = useStore((state) => state.primaryColor);
  useEditorPrefsCss();
  // Handed to the effect directly, so what the function returns is what React calls on unmount;
  // the same holds for the keys below.
  useEffect(followSettings, []);
  useEffect(followMainWindowKeys, []);
  useAiSessionSync({ loadConversations: true });

  return (
    <PageTheme mode={mode} primaryColor={primaryColor}>
      <ErrorProvider>{findBridge() ? <StandaloneWindow /> : <OutsideProgram />}</ErrorProvider>
    </PageTheme>
  );
}

function OutsideProgram() {
  return (
    <FailureScreen
      title="环境错误"
      message="独立窗口只能在Zezar桌面应用中运行"
      hint="请通过拖拽笔记或Todo列表到窗口中来创建独立窗口"
    />
  );
}
