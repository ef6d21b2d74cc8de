/*
 * Replaces the big photos of one conversation with smaller copies. The picture addresses come from
 * the messages in the store, those above the size limit are decoded and shrunk one after another,
 * and the core receives all copies in a single call, each paired with the key of its original.
 */
import { BIG_PHOTO_CHARS, photoKey } from '../../../common/chat/photoKey';
import { errorMessage } from '../../../common/errorMessage';
import { requireBridge } from '../../api/bridge';
import { decodeDataUrl } from '../../markdown/paste/pictures/decodeDataUrl';
import { useStore } from '../../store/useStore';
import { readAsDataUrl } from '../../utils/media/readAsDataUrl';
import { shrinkPhoto } from '../../utils/media/shrinkPhoto';
import { pictureAddresses } from '../messages/shownContent';
import { selectMessages } from './messages';

/**
 * Conversations being worked on; a second call for one of them returns at once.
 */
const underWay = new Set<string>();

/** Conversations of earlier versions hold photos in their full size, and each further question took seconds. */
export async function shrinkOldPhotos(conversationId: string): Promise<void> {
  if (underWay.has(conversationId)) return;
  underWay.add(conversationId);
  try {
    const addresses = selectMessages(useStore.getState(), conversationId).flatMap(pictureAddresses);
    const copies: [string, string][] = [];
    // The set lets a photo that occurs in several messages be shrunk once.
    for (const address of new Set(addresses)) {
      const copy = address.length > BIG_PHOTO_CHARS && (await shrink(address));
      // The key is made from what follows the comma: for 'data:image/png;base64,AAAA' that is
      // 'AAAA'.
      if (copy) copies.push([photoKey(address.slice(address.indexOf(',') + 1)), copy]);
    }
    if (copies.length > 0) await requireBridge().ai.session.shrinkPhotos(conversationId, copies);
  } catch (error) {
    // It stays as it is, and the next opening tries again.
    console.warn('缩小对话中的照片失败:', errorMessage(error));
  } finally {
    // Runs after a failure too; otherwise the conversation would be skipped until the module is
    // loaded anew.
    underWay.delete(conversationId);
  }
}

async function shrink(address: string): Promise<string | undefined> {
  const data = decodeDataUrl(address);
  if (!data) return undefined;
  const picture = new Blob([new Uint8Array(data.buffer)], { type: data.mime });
  const copy = await shrinkPhoto(picture);
  // Getting the same blob back means there is no new copy to store.
  return copy === picture ? undefined : readAsDataUrl(copy);
}
