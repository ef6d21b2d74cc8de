import type { Editor } from '@tiptap/core';
import { saveInlineImagesInHtml } from '../../markdown/paste/pictures/saveInlineImagesInHtml';
import { namesPictures, saveNamedPictures } from '../../markdown/paste/pictures/saveNamedPictures';
import { notifyFailure } from '../../ui/notify/notify';
import { InsertionPlace } from '../uploads/InsertionPlace';
import { uploadsOf } from '../uploads/Uploads';
import { sanitizePastedHtml } from './sanitizePastedHtml';

/** Whether it has pictures that exist only inside it, or only for a while. */
export function hasInlineImages(html: string): boolean {
  return (/<img/i.test(html) && /\ssrc=["']?(?:data:image\/|blob:)/i.test(html)) || namesPictures(html);
}

/** Inserts HTML once all its pictures are stored, or else nothing of it. Without a position it takes the selection's place. */
export function pasteInlineImages(editor: Editor, html: string, position?: number): void {
  const uploads = uploadsOf(editor);
  const place = new InsertionPlace(editor, position);
  const pasting = saveInlineImagesInHtml(html)
    .then((stored) => (namesPictures(stored) ? saveNamedPictures(stored) : stored))
    .then((stored) => place.insert(sanitizePastedHtml(stored)))
    .catch((error) => {
      console.error('[WYSIWYGEditor] 处理粘贴 data URL 图片失败:', error);
      uploads.recordImageFailure(error);
      notifyFailure(error, '图片持久化失败，未插入临时图片');
    })
    .finally(() => place.release());
  void uploads.trackUpload(pasting);
}
