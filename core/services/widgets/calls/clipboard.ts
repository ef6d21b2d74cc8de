/*
 * Puts a widget's text on the clipboard, and refuses one of more than 1,048,576 UTF-16 units
 * before anything is written.
 */
import { textOf } from '../../../utils/givenValues';
import { WidgetError } from '../WidgetError';
import type { WidgetCalls } from './types';

const MAX_LENGTH = 1024 * 1024;

export const clipboardCalls: WidgetCalls = {
  'clipboard.write': {
    permission: 'clipboard:write',
    run: async (params, _caller, { clipboard }) => {
      const text = textOf(params.text);
      if (text.length > MAX_LENGTH) throw new WidgetError('TOO_LARGE', '复制的内容过长');
      await clipboard.writeText(text);
      return true;
    },
  },
};
