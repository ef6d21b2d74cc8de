import { createRequire } from 'node:module';
import path from 'node:path';
import type { PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { errorMessage } from '../../../../common/errorMessage';
import { NativeBinaryDataFactory, toFolderUrl } from './NativeBinaryDataFactory';

/** For its text only. The caller destroys the document. */
export async function openPdf(bytes: Uint8Array): Promise<PDFDocumentProxy> {
  const { getDocument, VerbosityLevel } = await import('pdfjs-dist/legacy/build/pdf.mjs');
  const folder = path.dirname(createRequire(import.meta.url).resolve('pdfjs-dist/package.json'));
  const task = getDocument({
    // The extractor takes the memory away from whoever hands it over.
    data: new Uint8Array(bytes),
    // Without the maps, Chinese text in a font that is not embedded vanishes without an error.
    cMapUrl: toFolderUrl(path.join(folder, 'cmaps')),
    cMapPacked: true,
    standardFontDataUrl: toFolderUrl(path.join(folder, 'standard_fonts')),
    BinaryDataFactory: NativeBinaryDataFactory,
    isEvalSupported: false,
    disableFontFace: true,
    useSystemFonts: false,
    verbosity: VerbosityLevel.ERRORS,
  });
  try {
    return await task.promise;
  } catch (cause) {
    await task.destroy();
    const isLocked = cause instanceof Error && cause.name === 'PasswordException';
    throw new Error(isLocked ? 'PDF 有密码保护，无法读取' : `PDF 解析失败：${errorMessage(cause)}`, {
      cause,
    });
  }
}
