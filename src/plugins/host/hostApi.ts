import { PLUGIN_ICONS } from '../../icons/pluginIconTable';
import { findPluginKit } from '../../store/plugins/pluginKit';
import { useStore } from '../../store/useStore';
import { glassSx, themedGlassSx } from '../../theme/glass';
import { SegmentedControl } from '../../ui/SegmentedControl';
import { stripMarkdownToPreviewText } from '../../utils/previews/previewText';
import { React, ReactDOM } from './libraries';

declare global {
  interface Window {
    __zezarHost__?: typeof HOST_API;
  }
}

const HOST_API = Object.freeze({
  version: 1,
  React,
  ReactDOM,
  get Mui() {
    return findPluginKit()?.Mui;
  },
  Icons: PLUGIN_ICONS,
  get Styles() {
    return findPluginKit()?.Styles;
  },
  store: { useStore },
  utils: { stripMarkdownToPreviewText, glassSx, floatingGlassSx },
  components: { SegmentedControl },
});

/** The views of plugins are modules of their own: here they find the page's libraries and helpers. */
export function publishHostApi(): void {
  window.__zezarHost__ = HOST_API;
}

function floatingGlassSx({ radius = '4px', shadow = 'default' } = {}) {
  return {
    ...themedGlassSx('popover', { radius, shadow: shadow === 'menu' ? 'menu' : undefined }),
    backgroundClip: 'padding-box',
  };
}
