/*
 * Builds the shared protection of code and math on `parseBlocks`.
 */
import { createProtectCodeAndMath } from '../../../common/markdown/protectCodeAndMath';
import { parseBlocks } from '../parseBlocks';

export const protectCodeAndMath = createProtectCodeAndMath(parseBlocks);
