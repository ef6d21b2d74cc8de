import { debugLogger } from '../../utils/debugLogger';
import type { PluginFrame } from '../window/pluginFrame';
import { defineButton, defineChip, defineInput } from './controlElements';
import { defineAlert, defineCard, defineSpinner } from './displayElements';
import { createKitElementBase } from './kitElement';

const PREFIX = '[Zezar Components]';

const ELEMENTS = {
  'pn-button': defineButton,
  'pn-card': defineCard,
  'pn-input': defineInput,
  'pn-chip': defineChip,
  'pn-alert': defineAlert,
  'pn-spinner': defineSpinner,
};

/** Defines those of the kit's elements that the window doesn't know yet. */
export function registerKitElements(frame: PluginFrame = window): void {
  if (!frame.customElements) {
    console.warn(`${PREFIX} 当前环境不支持 Custom Elements`);
    return;
  }
  const Base = createKitElementBase(frame);
  for (const [name, define] of Object.entries(ELEMENTS)) {
    if (frame.customElements.get(name)) continue;
    try {
      frame.customElements.define(name, define(Base));
      debugLogger.log(`${PREFIX} 已注册: ${name}`);
    } catch (error) {
      console.error(`${PREFIX} 注册失败: ${name}`, error);
    }
  }
}
