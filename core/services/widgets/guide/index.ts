import { BASICS } from './basics';
import { LOOKS } from './looks';
import { RULES } from './rules';
import { SDK_REFERENCE } from './sdkReference';

/** All that the model ever learns about the widget runtime: a change of the SDK is a change of this text. */
export const SDK_DOC = [BASICS, SDK_REFERENCE, LOOKS, RULES].join('\n\n');
