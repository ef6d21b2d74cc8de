import { BIG_PHOTO_CHARS, photoKey } from '../../../../common/chat/photoKey';
import { isRecord } from '../../../../common/isRecord';
import { toImageContent } from '../../llm/messages';

/** By `photoKey`: the smaller copies, as data URLs. */
export type SmallPhotos = ReadonlyMap<string, string>;

/** What was said, or what the model has seen, with the copies in place of the big pictures. All else stays as it is. */
export function replacePhotos<Value>(value: Value, photos: SmallPhotos): Value;
export function replacePhotos(value: unknown, photos: SmallPhotos): unknown {
  if (typeof value === 'string') {
    const isPhoto = value.length > BIG_PHOTO_CHARS && value.startsWith('data:image/');
    return (isPhoto && photos.get(photoKey(value.slice(value.indexOf(',') + 1)))) || value;
  }
  if (Array.isArray(value)) return value.map((entry) => replacePhotos(entry, photos));
  if (!isRecord(value)) return value;
  const { type, data } = value;
  if (type === 'image' && typeof data === 'string') {
    const copy = data.length > BIG_PHOTO_CHARS && toImageContent(photos.get(photoKey(data)));
    return copy ? { ...value, ...copy } : value;
  }
  return Object.fromEntries(
    Object.entries(value).map(([name, entry]) => [name, replacePhotos(entry, photos)]),
  );
}
