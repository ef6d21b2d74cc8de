import { createHash } from 'node:crypto';
import { pictureAddress, readPictureAddress } from '../../common/chat/pictureAddress';
import { StoredTables } from './StoredTables';

const PICTURE = /^data:image\/(png|jpeg|webp|gif);base64,/;
// Only where pictures stand for themselves: the arguments of a card can hold one that its tool needs. No word of anybody's can
// look like this, since JSON writes a backslash before its quotation marks.
const SHOWN = /("image_url":\{"url":")([^"]*)/g;
const SENT = /("type":"image","mimeType":"([^"]*)","data":")([^"]*)/g;
const REFERENCES = /"referenceImages":\[[^\]]*/g;
/** In characters. Smaller ones stay in the text. */
const WORTH_IT = 10_000;

/** The pictures of the conversations. Texts name them by their address, or each turn would write and read them all again. */
export class ConversationPictures extends StoredTables {
  /** Puts addresses in the place of the pictures in what was said, or in what the model has seen, as JSON. */
  takeOut(conversationId: string, text: string): string {
    const keep = (url: string) => this.keep(conversationId, url);
    return text
      .replace(SHOWN, (_picture, beginning: string, url: string) => beginning + keep(url))
      .replace(SENT, (_picture, beginning: string, mimeType: string, data: string) => {
        const url = `data:${mimeType};base64,${data}`;
        const address = keep(url);
        return beginning + (address === url ? data : address);
      })
      .replace(REFERENCES, (list) => list.replace(/data:[^"]*/g, keep));
  }

  /** Nothing for an unknown name. */
  read(name: string): Buffer | undefined {
    return this.prepare<{ readonly data: Buffer }>(
      'SELECT data FROM conversation_pictures WHERE name = ? LIMIT 1',
    ).get(name)?.data;
  }

  /** As a data URL. All other addresses stay as they are. */
  open(address: string): string {
    const stored = readPictureAddress(address);
    const data = stored && this.read(stored.name);
    return data ? `data:${stored.mimeType};base64,${data.toString('base64')}` : address;
  }

  /** Answers where the picture is now. */
  private keep(conversationId: string, url: string): string {
    const [head, kind] = (url.length > WORTH_IT && PICTURE.exec(url)) || [];
    if (!head || !kind) return url;
    const data = Buffer.from(url.slice(head.length), 'base64');
    const name = createHash('sha256').update(data).digest('hex');
    // Of a conversation that was deleted meanwhile nothing is kept.
    this.prepare(
      `INSERT OR IGNORE INTO conversation_pictures (name, conversation_id, data)
       SELECT ?, id, ? FROM ai_conversations WHERE id = ?`,
    ).run(name, data, conversationId);
    return pictureAddress(name, kind);
  }
}
