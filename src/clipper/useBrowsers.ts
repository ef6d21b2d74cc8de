/*
 * Finds the installed browsers and opens their page for extensions. An answer fetched early fills
 * the first draw if it is there; the hook asks again once mounted, and that answer replaces the
 * list.
 */
import { useEffect, useState } from 'react';
import type { DetectedBrowser } from '../../common/types/plugins/ingress';
import { dataOf } from '../api/requireData';
import { notifySuccess } from '../ui/notify/notify';
import { EarlyAnswer } from '../utils/EarlyAnswer';
import { askClipper, type ClipperBridge } from './askClipper';

export type Browsers = ReturnType<typeof useBrowsers>;

const early = new EarlyAnswer<void, readonly DetectedBrowser[] | undefined>(async () =>
  dataOf(await appBridge.clipper.listBrowsers()),
);

/** Before the settings are drawn. */
export const askForBrowsers = () => early.ask();

/** The browsers of this computer, and the one whose page for extensions was opened last. */
export function useBrowsers(clipper: ClipperBridge) {
  // Without an early answer the list starts empty, which the guide shows as general instructions.
  const [detected, setDetected] = useState<readonly DetectedBrowser[]>(() => early.find() ?? []);
  const [opened, setOpened] = useState<DetectedBrowser>();

  useEffect(() => {
    clipper.listBrowsers().then(
      (answer) => setDetected((answer.success && answer.data) || []),
      (error) => console.error('[Clipper] 检测浏览器失败:', error),
    );
  }, [clipper]);

  const open = async (browser: DetectedBrowser) => {
    // `opened` changes only after a success, so a failed attempt keeps the browser opened before.
    if (!(await askClipper(clipper.openBrowserExtensions(browser.id), `打不开 ${browser.name}`))) return;
    setOpened(browser);
    notifySuccess(`已在 ${browser.name} 打开扩展页，文件夹路径已复制`);
  };
  return { detected, opened, open };
}
