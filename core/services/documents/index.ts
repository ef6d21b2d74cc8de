export { convertDocumentIsolated } from './convertDocumentIsolated';
export { DOCUMENT_EXTENSIONS, EXT_KIND } from './kinds';
export { MAX_DOCUMENT_BYTES } from './limits';
export type { ConvertDocument, DocumentConversionInput, DocumentConversionResult } from './types';
