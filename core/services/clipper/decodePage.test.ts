/*
 * Checks which hint about the encoding wins when several disagree, comparing only the end of the
 * decoded text.
 */
import { expect, it } from 'vitest';
import { decodePage } from './decodePage';

/**
 * `head` goes in as UTF-8, `hex` as raw bytes, so one page can mix readable markup with letters of
 * another encoding.
 */
const bytes = (head: string, hex: string) => Buffer.concat([Buffer.from(head), Buffer.from(hex, 'hex')]);

it.each([
  ['the mark over the header', bytes('\ufeff中', ''), 'text/html; charset=gbk', '中'],
  ['the header over meta', bytes('<meta charset=utf-8>', 'd6d0'), 'text/html; charset="GBK"', '中'],
  ['meta, with four-byte letters', bytes('<meta content="text/html; charset=gb2312">', '95328236'), '', '𠀀'],
  ['no meta in a comment', bytes('<!-- <meta charset=gbk> -->中', ''), 'text/html; charset=nonsense', '中'],
  ['curly quotes', bytes('', '93'), 'text/html; charset=iso-8859-1', '“'],
])('takes %s', (_name, page, type, end) => {
  expect(decodePage(page, type).slice(-end.length)).toBe(end);
});
