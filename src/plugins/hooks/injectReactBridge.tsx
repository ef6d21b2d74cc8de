import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { debugLogger } from '../../utils/debugLogger';
import { React, ReactDOM } from '../host/libraries';
import type { PluginFrame } from '../window/pluginFrame';
import { useNotes, useNotifications, useTags, useTodos } from './dataHooks';
import { FrameLook } from './FrameLook';
import { PLUGIN_KIT_COMPONENTS } from './kitComponents';
import { useFrameTheme } from './useFrameTheme';
import type { WindowRuntime } from './windowRuntime';

const VERSION = '1.0.0';

interface ZezarContextValue {
  readonly runtime: WindowRuntime | null;
  readonly theme: ReturnType<typeof useFrameTheme> | null;
  readonly components: typeof PLUGIN_KIT_COMPONENTS;
}

const ZezarContext = createContext<ZezarContextValue>({
  runtime: null,
  theme: null,
  components: PLUGIN_KIT_COMPONENTS,
});

/** Gives a plugin's window the components and hooks. A window keeps those it has: its tree is made of them. */
export function injectReactBridge(frame: PluginFrame | null | undefined): void {
  if (!frame) {
    console.error('injectReactBridge: 缺少目标窗口');
    return;
  }
  if (!frame.ZezarReact) Object.assign(frame, { ZezarReact: createZezarReact(frame) });
  debugLogger.log('[ZezarReact] 已注入，版本:', VERSION);
}

/** The hooks are functions of the main page, so they are told in which window to look. */
function createZezarReact(frame: PluginFrame) {
  const useZezarRuntime = () => {
    if (!frame.runtime) console.warn('[ZezarReact] runtime 不可用');
    return frame.runtime ?? null;
  };
  function ZezarProvider({ children }: { readonly children?: ReactNode }) {
    const runtime = useZezarRuntime();
    const theme = useFrameTheme(frame);
    const value = useMemo(() => ({ runtime, theme, components: PLUGIN_KIT_COMPONENTS }), [runtime, theme]);
    return <ZezarContext value={value}>{children}</ZezarContext>;
  }
  return {
    React,
    ReactDOM,
    Components: PLUGIN_KIT_COMPONENTS,
    useZezarTheme: () => useFrameTheme(frame),
    useZezarRuntime,
    useZezarNotifications: () => useNotifications(useZezarRuntime()),
    useZezarNotes: () => useNotes(useZezarRuntime()),
    useZezarTodos: () => useTodos(useZezarRuntime()),
    useZezarTags: () => useTags(useZezarRuntime()),
    useZezar: () => useContext(ZezarContext),
    ZezarContext,
    ZezarProvider,
    createReactRoot: (container: Element | null, element: ReactNode) => mount(frame, container, element),
    version: VERSION,
  };
}

function mount(frame: PluginFrame, container: Element | null, element: ReactNode) {
  if (!container) throw new Error('createReactRoot: 容器元素不能为空');
  const root = ReactDOM.createRoot(container);
  const unmount = () => root.unmount();
  root.render(<FrameLook frame={frame}>{element}</FrameLook>);
  // The tree lives in the main page and would outlast its window. That closes while React is drawing.
  frame.addEventListener('pagehide', () => queueMicrotask(unmount), { once: true });
  return { root, unmount };
}
