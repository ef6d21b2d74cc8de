/*
 * Feeds `decodeText` bytes that are not valid UTF-8 and carry no mark, and compares the encoding,
 * text and exactness it settles on.
 */
import { expect, it } from 'vitest';
import { decodeText } from './decodeText';

it.each([
  ['GB18030', 'd7e2c1dea3ba41e94620d6ecbbf9', '租赁：A镕 朱基', true],
  // Characters beyond GB 2312, of which some end in ASCII.
  ['GB18030', 'e94ce954e95fe946', '長門開镕', false],
  ['GB18030', '4d7220e9462c2031', 'Mr 镕, 1', false],
  [
    'Big5',
    'afb2b8eea658acf90d0aa558afb2a448c0b3a9f3a843a4eba4ada4e9ab65a6aca8faafb2aaf7',
    '租賃合約\r\n出租人應於每月五日前收取租金',
    false,
  ],
  ['Windows-1252', '546865 20 93 4c6573736f72 94 20 636166 e9', 'The “Lessor” café', false],
  ['Windows-1252', '646f6e 92 74', 'don’t', false],
])('reads %s: %s', (encoding, hex, text, isExact) => {
  // `Buffer.from` stops at the first character that is not hex, so blanks left in would cut the
  // bytes short.
  const decoded = decodeText(Buffer.from(hex.replaceAll(' ', ''), 'hex'));
  expect(decoded).toEqual({ encoding, text, isExact });
});
