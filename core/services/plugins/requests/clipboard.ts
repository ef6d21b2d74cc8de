/*
 * Reads and writes text and images on the system clipboard for plugins. Images cross as data URLs
 * and are turned into PNG bytes for the shell. The scope has no permission of its own, so each
 * action must name one for reading or writing.
 */
import { toDataUrl } from '../../images/imageTypes';
import type { Scope } from './types';
import { textOf } from './values';

export const clipboard: Scope = {
  unknownAction: '未知的剪贴板 RPC 动作',
  actions: {
    readText: {
      permission: 'clipboard:read',
      run: async (_payload, { shell }) => ({ text: await shell.clipboard.readText() }),
    },
    writeText: {
      permission: 'clipboard:write',
      run: async ({ text }, { shell }) => {
        await shell.clipboard.writeText(textOf(text));
        return { success: true };
      },
    },
    readImage: {
      permission: 'clipboard:read',
      run: async (_payload, { shell }) => {
        const png = await shell.clipboard.readImage();
        // Without an image the answer keeps its shape, with a null URL and a size of zero.
        if (!png) return { dataUrl: null, size: { width: 0, height: 0 } };
        return {
          dataUrl: toDataUrl('image.png', Buffer.from(png)),
          size: shell.pictures.fromPng(png).getSize(),
        };
      },
    },
    writeImage: {
      permission: 'clipboard:write',
      run: async ({ dataUrl }, { shell }) => {
        // The base64 data follows the first comma. A text without a comma gives an empty buffer,
        // which is left to the check below, before the clipboard is changed.
        const png = Buffer.from(textOf(dataUrl).split(',')[1] ?? '', 'base64');
        if (shell.pictures.fromPng(png).isEmpty()) throw new Error('dataUrl 必须是 PNG 图片');
        await shell.clipboard.writeImage(png);
        return { success: true };
      },
    },
  },
};
