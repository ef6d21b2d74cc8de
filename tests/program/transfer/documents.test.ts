/*
 * Converts a PDF through the bridge of the running program, first cut off and then whole, to see
 * that a failed conversion does not spoil the next.
 */
import { readFileSync } from 'node:fs';
import { expect, it, onTestFinished } from 'vitest';
import type { AppBridge } from '../../../common/bridge';
import { inProject } from '../../../scripts/paths.mjs';
import { startProgram } from '../../support/program';
import { waitForBridge } from '../../support/waitForBridge';

declare const appBridge: AppBridge;

it('converts a document on the built thread, also after one that was cut off', async () => {
  const program = await startProgram();
  onTestFinished(program.stop);
  await waitForBridge(program.page);
  // The bytes cross into the page as a plain array of numbers and become a Uint8Array again there.
  const convert = (bytes: Buffer) =>
    program.page.evaluate(
      (sent) => appBridge.externalFiles.convert(Uint8Array.from(sent), '报告.pdf'),
      [...bytes],
    );
  const pdf = readFileSync(inProject('tests/fixtures/documents/report.pdf'));

  // The first 500 bytes are no complete PDF, so an error result is expected.
  expect(await convert(pdf.subarray(0, 500))).toEqual({
    success: false,
    error: expect.stringContaining('PDF 解析失败：'),
  });
  expect(await convert(pdf)).toMatchObject({
    success: true,
    data: { sourceLabel: 'PDF', markdown: expect.stringContaining('# 社区花园年报 Garden Report') },
  });
  expect(program.output()).not.toContain('[Documents]');
});
