import { isRecord } from '../../../common/isRecord';
import type { ChatMessage } from '../../../common/types/ai/ai';

// Reference images are the pictures attached to one request. They travel with its whiteboard and widget cards, and
// only as embedded data: nothing is ever fetched from an address for them.

const MAX_IMAGES = 6;
const MAX_URL_CHARS = 8 * 1024 * 1024 + 128;
const IMAGE_URL = /^data:image\/(?:png|jpeg|webp|gif);base64,[A-Za-z0-9+/=]+$/;

type Fields = Readonly<Record<string, unknown>>;

export function normalizeReferenceImages(images: unknown): string[] {
  return Array.isArray(images) ? [...new Set(images.filter(isReferenceImage))].slice(0, MAX_IMAGES) : [];
}

/** The pictures of the user's last message. */
export function referencesFromMessages(messages: readonly ChatMessage[]): string[] {
  const content = messages.findLast(({ role }) => role === 'user')?.content;
  if (!Array.isArray(content)) return [];
  return normalizeReferenceImages(content.map((part) => part?.type === 'image_url' && part.image_url?.url));
}

/** The model has seen the pictures already: in a tool's result it only reads how many there are. */
export function withoutReferencePayload(result: Fields): Fields {
  if (!isRecord(result.context)) return result;
  const { referenceImages, ...context } = result.context;
  if (!Array.isArray(referenceImages)) return result;
  return { ...result, context, referenceImageCount: referenceImages.length };
}

function isReferenceImage(url: unknown): url is string {
  return typeof url === 'string' && url.length <= MAX_URL_CHARS && IMAGE_URL.test(url);
}
