import type { ConvertedDocument } from '../../../common/types/externalFile';

export interface DocumentToConvert {
  readonly buffer: Uint8Array;
  /** With its extension, which helps to tell what it is. */
  readonly name: string;
  /** Where a web page's relative images lie. */
  readonly baseDir?: string;
}

export type DocumentConverter = (document: DocumentToConvert) => Promise<ConvertedDocument>;

export const convertNoDocument: DocumentConverter = async () => {
  throw new Error('暂不支持显示这种文档');
};
