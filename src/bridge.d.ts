import type { AppBridge } from '../common/bridge';

declare global {
  /** The only way from a page to the core. It stands before any of the page's scripts runs. */
  const appBridge: AppBridge;
}
