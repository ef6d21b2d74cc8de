/*
 * Packs and unpacks messages without a socket, to show that data keeps its types and that bytes
 * which are no page message are refused. Values travel as the arguments of a request, so they also
 * pass the check of its fields.
 */
import { expect, test } from 'vitest';
import { packMessage, unpackPageMessage } from './bridgeMessages';

function sendOver(...args: unknown[]): unknown {
  const message = unpackPageMessage(packMessage({ type: 'request', id: 1, channel: 'note:get', args }));
  return message.type === 'request' ? message.args : undefined;
}

test('data arrives as it was sent', () => {
  const data = [
    undefined,
    null,
    { nested: { list: [1, 'zwei', { 三: undefined }] } },
    new Map<unknown, unknown>([[1, { a: 'map' }]]),
    { 1: 'an object with numbers as names' },
    new Set(['x']),
    new Date(1_700_000_000_123),
    2 ** 40 + 0.5,
    new Float32Array([0.5, -1]),
    new Uint8Array([1, 2, 3]).buffer,
  ];
  // The strict comparison also tells a property holding `undefined` from one that is absent.
  expect(sendOver(...data)).toStrictEqual(data);
});

test('bytes arrive with memory of their own', () => {
  const part = new Uint8Array([1, 2, 3, 4]).subarray(1, 3);
  const [received] = sendOver(part) as [Uint8Array];
  // `part` shows two bytes of a buffer of four. Reading the whole received buffer would reveal
  // neighbouring bytes if it were still a view into the message.
  expect([...new Uint8Array(received.buffer)]).toEqual([2, 3]);
});

// The first name is different in each record, so no two share a shape, while the second repeats
// after 97 records.
test('thousands of differently shaped records in one message stay apart', () => {
  const records = Array.from({ length: 20_000 }, (_, index) => ({
    [`a${index}`]: index,
    [`b${index % 97}`]: '',
  }));
  expect(sendOver(records)).toEqual([records]);
});

test('functions do not cross', () => {
  expect(() => sendOver({ callback: () => {} })).toThrow('Functions cannot cross the bridge');
});

// Some of these fail while unpacking, others only at the field check: 7 unpacks well but is no
// object, and `answer` is a type that only the core sends. `as never` gets the malformed messages
// past the compiler.
test.each([
  ['nothing', []],
  ['noise', [0xc1, 0x07, 0xff]],
  ['a number', [7]],
  [
    'a message that breaks off',
    [...packMessage({ type: 'call-failed', id: 1, message: 'long' })].slice(0, -3),
  ],
  ['a message to pages', [...packMessage({ type: 'answer', id: 1, answer: 2 })]],
  ['a wrong field', [...packMessage({ type: 'request', id: 1, channel: 'x', args: 'no list' } as never)]],
  ['a missing field', [...packMessage({ type: 'address-refused' } as never)]],
])('%s is no message of a page', (_what, bytes) => {
  expect(() => unpackPageMessage(Uint8Array.from(bytes))).toThrow();
});
