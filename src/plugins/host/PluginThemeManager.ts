const CONTAINER_ID = 'Zezar-plugin-themes';

interface PluginStyle {
  readonly css: string;
  readonly priority: number;
  readonly element: HTMLStyleElement;
}

/** The style sheets that plugins lay over the main window. They stand in falling order of priority. */
export class PluginThemeManager {
  private readonly styles = new Map<string, Map<string, PluginStyle>>();
  private readonly container = findContainer();

  /** Replaces the plugin's earlier style of that id. */
  registerStyle(pluginId: string, styleId: string, css: string, priority = 0): boolean {
    if (!pluginId || !styleId || !css) {
      console.error('[PluginThemeManager] 参数不完整', { pluginId, styleId });
      return false;
    }
    if (this.styles.get(pluginId)?.has(styleId)) this.unregisterStyle(pluginId, styleId);
    const element = document.createElement('style');
    element.id = elementId(pluginId, styleId);
    Object.assign(element.dataset, { pluginId, styleId, priority: String(priority) });
    element.textContent = css;
    const next = [...this.container.children].find((child) => readPriority(child) < priority);
    this.container.insertBefore(element, next ?? null);
    const own = this.styles.get(pluginId) ?? new Map<string, PluginStyle>();
    this.styles.set(pluginId, own.set(styleId, { css, priority, element }));
    return true;
  }

  unregisterStyle(pluginId: string, styleId: string): boolean {
    if (!pluginId || !styleId) {
      console.warn('[PluginThemeManager] unregisterStyle: 参数不完整');
      return false;
    }
    const own = this.styles.get(pluginId);
    const element = own?.get(styleId)?.element ?? findStray(pluginId, styleId);
    element?.remove();
    own?.delete(styleId);
    if (own?.size === 0) this.styles.delete(pluginId);
    return element !== undefined;
  }

  /** Without a priority the style keeps its own, and its place. */
  updateStyle(pluginId: string, styleId: string, css: string, priority?: number | null): boolean {
    if (!pluginId || !styleId || !css) return false;
    const own = this.styles.get(pluginId);
    const style = own?.get(styleId);
    const wanted = priority ?? style?.priority ?? 0;
    if (style?.priority !== wanted) return this.registerStyle(pluginId, styleId, css, wanted);
    style.element.textContent = css;
    own?.set(styleId, { ...style, css });
    return true;
  }

  /** Answers how many elements went. */
  unregisterAllStyles(pluginId: string): number {
    if (!pluginId) return 0;
    const styles = this.getPluginStyles(pluginId);
    for (const { styleId } of styles) this.unregisterStyle(pluginId, styleId);
    const strays = [...document.querySelectorAll('[data-plugin-id]')].filter(
      (element) => element.getAttribute('data-plugin-id') === pluginId,
    );
    for (const element of strays) element.remove();
    return styles.length + strays.length;
  }

  getPluginStyles(pluginId: string) {
    return [...(this.styles.get(pluginId) ?? [])].map(([styleId, { css, priority }]) => ({
      styleId,
      css,
      priority,
    }));
  }

  getStats() {
    const counts = [...this.styles].map(([pluginId, own]) => [pluginId, own.size] as const);
    return {
      totalPlugins: counts.length,
      totalStyles: counts.reduce((sum, [, count]) => sum + count, 0),
      byPlugin: Object.fromEntries(counts),
    };
  }

  clearAll(): void {
    this.container.replaceChildren();
    this.styles.clear();
  }
}

function findContainer(): HTMLElement {
  return (
    document.getElementById(CONTAINER_ID) ??
    document.head.appendChild(
      Object.assign(document.createElement('div'), { id: CONTAINER_ID, hidden: true }),
    )
  );
}

function elementId(pluginId: string, styleId: string): string {
  return `plugin-theme-${pluginId}-${styleId}`;
}

/** The style "b-c" of the plugin "a" has the same element id as the style "c" of "a-b". */
function findStray(pluginId: string, styleId: string): HTMLElement | undefined {
  const element = document.getElementById(elementId(pluginId, styleId));
  return element && (element.dataset.pluginId ?? pluginId) === pluginId ? element : undefined;
}

function readPriority(element: Element): number {
  return Number.parseInt(element.getAttribute('data-priority') ?? '', 10) || 0;
}
