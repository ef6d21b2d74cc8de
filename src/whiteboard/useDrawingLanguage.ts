import { useStore } from '../store/useStore';

/** The program's language under the drawing component's name for it. */
export function useDrawingLanguage(): 'zh-CN' | 'en' {
  return useStore((state) => (state.language === 'zh-CN' ? 'zh-CN' : 'en'));
}
