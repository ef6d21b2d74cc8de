/*
 * A file that the user hands over becomes an attachment, attachments and typed text become the
 * content of one message, and such a text can be split into its parts again. Reading first decides
 * between picture and text, then applies the limits of that kind, and reports a refusal by
 * throwing. The builder and `partFiles` share the heading with the file name between 「 and 」, so a
 * change to one needs the same change in the other.
 */
import { MB } from '../../../common/byteSizes';
import { decodeText } from '../../../common/decodeText';
import type { ContentPart, UserContent } from '../../../common/types/ai/conversation';
import { readAsDataUrl } from '../../utils/media/readAsDataUrl';
import { readBytes } from '../../utils/media/readBytes';
import { shrinkPhoto } from '../../utils/media/shrinkPhoto';

export const MAX_CHAT_ATTACHMENTS = 6;
const MAX_CHAT_IMAGE_BYTES = 6 * MB;
const MAX_TEXT_BYTES = MB;
/**
 * Counted in UTF-16 units, so an emoji such as 😀 counts as two.
 */
const MAX_TEXT_LENGTH = 30_000;

const CHAT_IMAGE_TYPES: ReadonlyMap<string, string> = new Map([
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['jfif', 'image/jpeg'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
]);

/**
 * In lower case and without the dot, because the extension is brought into that form before it is
 * compared.
 */
const CHAT_TEXT_EXTENSIONS: readonly string[] =
  'txt md markdown csv tsv json jsonl log yaml yml xml html htm css js jsx ts tsx py java c cpp h hpp rs go sh sql toml ini'.split(
    ' ',
  );

/** For the file chooser. */
export const ATTACHMENT_ACCEPT = [...CHAT_IMAGE_TYPES.keys(), ...CHAT_TEXT_EXTENSIONS]
  .map((extension) => `.${extension}`)
  .join(',');

export type ChatAttachment = { readonly id: string; readonly name: string } & (
  | { readonly kind: 'image'; readonly dataUrl: string }
  | { readonly kind: 'text'; readonly text: string }
);

/** Throws with a message for the user when the file can't go with a message. */
export async function readChatAttachment(
  file: File,
  { visionEnabled = false } = {},
): Promise<ChatAttachment> {
  const name = file.name || '粘贴的图片';
  // Without a dot `lastIndexOf` gives -1, so the slice starts at 0 and the whole name is taken:
  // `README` becomes `readme`, which is in neither list.
  const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  // The extension goes first. The type that the file itself states counts only when the extension
  // is no known picture, as for a pasted image without a name.
  const imageType =
    CHAT_IMAGE_TYPES.get(extension) ?? [...CHAT_IMAGE_TYPES.values()].find((type) => type === file.type);
  if (!imageType)
    return { id: makeAttachmentId(), kind: 'text', name, text: await readText(file, name, extension) };

  if (!visionEnabled) throw new Error('请先在 AI 设置中开启图片理解，并选择支持图片的模型');
  // It stays in its conversation, and goes to the model with each further question.
  const picture = await shrinkPhoto(new File([file], name, { type: imageType }));
  // Measured after shrinking, so a photo over 6 MB passes if its smaller version fits.
  if (picture.size > MAX_CHAT_IMAGE_BYTES) throw new Error(`${name} 超过图片大小限制（6 MB）`);
  const dataUrl = await readAsDataUrl(picture);
  return { id: makeAttachmentId(), kind: 'image', name, dataUrl };
}

/** Text files become part of the text; pictures follow it. */
export function buildAttachmentContent(text: string, attachments: readonly ChatAttachment[]): UserContent {
  const files = attachments.flatMap((file) =>
    file.kind === 'text' ? `附件「${file.name}」内容：\n${file.text}` : [],
  );
  // Empty parts are dropped before joining, so a message without typed text starts with its first
  // file. The fixed sentence steps in only when there is neither typed text nor a text file.
  const whole = [text.trim(), ...files].filter(Boolean).join('\n\n') || '请查看这些图片。';
  const pictures = attachments.flatMap((file): ContentPart[] =>
    file.kind === 'image' ? [{ type: 'image_url', image_url: { url: file.dataUrl } }] : [],
  );
  return pictures.length === 0 ? whole : [{ type: 'text', text: whole }, ...pictures];
}

interface SentText {
  /** What the user has written. */
  readonly own: string;
  readonly files: readonly { readonly name: string; readonly text: string }[];
}

/** Such a text in its parts again. */
export function partFiles(whole: string): SentText {
  // The capture group makes `split` keep the names: `问`, `a.md`, `内容` for a text with one file.
  // After the first part, names stand at even indexes and their texts at odd ones. The `^` covers
  // a message without typed text, for which `own` is empty.
  const [own = '', ...parts] = whole.split(/(?:^|\n\n)附件「([^\n]*)」内容：\n/);
  const files = parts.flatMap((text, index) =>
    index % 2 === 1 ? { name: parts[index - 1] ?? '', text } : [],
  );
  return { own, files };
}

async function readText(file: File, name: string, extension: string): Promise<string> {
  if (!CHAT_TEXT_EXTENSIONS.includes(extension)) {
    throw new Error(`${name} 暂不支持读取；可拖入 PNG/JPEG/WebP/GIF 图片、文本、Markdown、CSV 或代码文件`);
  }
  // Checked before the bytes are read, so a huge file is never loaded just to be refused.
  if (file.size > MAX_TEXT_BYTES) throw new Error(`${name} 超过文本大小限制（1 MB）`);
  const { text } = decodeText(await readBytes(file));
  // A NUL character hardly occurs in real text, so it marks a binary file that has a text
  // extension.
  if (text.includes('\0')) throw new Error(`${name} 不是可读取的文本文件`);
  if (text.trim() === '') throw new Error(`${name} 内容为空`);
  if (text.length > MAX_TEXT_LENGTH) throw new Error(`${name} 超过 30,000 字符，请拆分后发送`);
  return text;
}

function makeAttachmentId(): string {
  return `${Date.now()}_${Math.random().toString(36).slice(2, 6)}`;
}
