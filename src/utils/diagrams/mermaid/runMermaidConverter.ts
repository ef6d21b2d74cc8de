import { isRecord } from '../../../../common/isRecord';
import type { MermaidConverter } from './openConverterFrame';

let opening: Promise<MermaidConverter> | undefined;

/** What the converter answers or throws is made of its frame's classes, so both are made anew of the page's. */
export async function runMermaidConverter(source: string): ReturnType<MermaidConverter> {
  const convert = await openConverter();
  try {
    return structuredClone(await convert(source));
  } catch (cause) {
    throw new Error(String(isRecord(cause) ? (cause.message ?? '') : cause), { cause });
  }
}

async function openConverter(): Promise<MermaidConverter> {
  opening ??= import('./openConverterFrame').then(({ openConverterFrame }) => openConverterFrame());
  try {
    return await opening;
  } catch (error) {
    opening = undefined;
    throw error;
  }
}
