import { isRecord } from '../../../../common/isRecord';
import { withoutReferencePayload } from '../../conversations/aiReferences';
import { textBlock, toImageContent } from '../../llm/messages';
import type { ToolResultMessage } from '../../llm/types';
import { safeJsonParse } from '../utils/safeJsonParse';

const LARGE_ARG_CHARS = 1500;

type Fields = Readonly<Record<string, unknown>>;

/** A tool's answer for its three readers. */
export interface ToolOutput {
  /** For the model. */
  readonly content: ToolResultMessage['content'];
  /** For the windows, which never get a picture. */
  readonly publicResult: string;
  /** For the loop. */
  readonly raw: string;
  readonly fields: Fields;
  readonly hasFailed: boolean;
}

export function toToolOutput(raw: string): ToolOutput {
  const parsed = safeJsonParse(raw);
  const fields = isRecord(parsed) ? parsed : {};
  const read = { raw, fields, hasFailed: Boolean(fields.error) || fields.success === false };

  if (fields.delivered_image) {
    const publicResult = JSON.stringify({ ok: true, path: fields.path });
    return { ...read, publicResult, content: withPicture(publicResult, fields.delivered_image) };
  }
  if (fields.preview_image) {
    const { preview_image: picture, ...rest } = fields;
    return {
      ...read,
      publicResult: JSON.stringify(rest),
      content: withPicture(JSON.stringify(forModel(rest)), picture),
    };
  }
  const reduced = forModel(fields);
  return {
    ...read,
    publicResult: raw,
    content: [textBlock(reduced === fields ? raw : JSON.stringify(reduced))],
  };
}

function withPicture(text: string, url: unknown): ToolOutput['content'] {
  const picture = toImageContent(url);
  return picture ? [textBlock(text), picture] : [textBlock(text)];
}

/** The same object when there is nothing to leave out. */
function forModel(result: Fields): Fields {
  return withoutReferencePayload(withoutLargeArguments(result));
}

/** A card repeats its arguments, and the model need not read the canvas or document that it has just written. */
function withoutLargeArguments(result: Fields): Fields {
  if (!result.requiresConfirmation || !isRecord(result.args)) return result;
  const notes = Object.entries(result.args).flatMap(([name, value]) => {
    const { length } = typeof value === 'string' ? value : JSON.stringify(value);
    return length > LARGE_ARG_CHARS ? [[name, `（已提交，${length} 字符，此处省略）`]] : [];
  });
  return notes.length > 0 ? { ...result, args: { ...result.args, ...Object.fromEntries(notes) } } : result;
}
