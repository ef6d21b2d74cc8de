/*
 * Collects a fixed set of facts as lines of text, puts them on the clipboard and reports the
 * outcome in a snackbar.
 */
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { useStore } from '../../store/useStore';
import type { SettingsPageModel } from '../frame/SettingsPageModel';

export async function copyDebugInfo(page: SettingsPageModel): Promise<void> {
  try {
    const text = describeProgram(page);
    // If the bridge or its system part is absent, the chain gives undefined and the browser's
    // clipboard is used. A rejected write goes to the catch and is not tried the other way.
    await (findBridge()?.system?.writeText(text) ?? navigator.clipboard.writeText(text));
    page.showSnackbar(translate('about.copyDebugInfoSuccess'), 'success');
  } catch (error) {
    console.error('Failed to copy debug info:', error);
    page.showSnackbar(translate('about.copyDebugInfoFailed'), 'error');
  }
}

/** People paste this in public, so each fact is named here, and none is personal. */
function describeProgram({ state }: SettingsPageModel): string {
  const { platform, values } = state.getState();
  const { appVersion, language, theme, editorMode, titleBarStyle } = useStore.getState();
  // The switches become strings here because a plain false would be printed as "unknown" below,
  // like an empty value.
  const facts = {
    time: new Date().toISOString(),
    version: appVersion,
    platform,
    language: language || values.language,
    theme,
    editorMode,
    titleBarStyle,
    mcpEnabled: String(values.mcpEnabled),
    defaultMinibarMode: String(values.defaultMinibarMode),
    hiddenMode: String(values.hiddenMode),
    userAgent: navigator.userAgent,
  };
  const lines = Object.entries(facts).map(([name, fact]) => `${name}: ${fact || 'unknown'}`);
  return ['# Zezar Debug Info', ...lines].join('\n');
}
