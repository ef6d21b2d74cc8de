import type { InstalledBrowser } from './browsers';

/** Browsers install no extension by themselves, so the user is guided to its folder. */
export interface BrowserExtension {
  /** Answers the folder that browsers load the extension from. Never fails. */
  prepareExtensionDir(userDataFolder: string, programVersion: string): string;
  detectBrowsers(): readonly InstalledBrowser[];
  openExtensionsPage(browser: InstalledBrowser): Promise<unknown>;
}
