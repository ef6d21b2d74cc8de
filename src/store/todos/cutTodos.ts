import { CutThings } from '../CutThings';

/** Those whose lines were cut. */
export const { follow: followTodoLines, hasPlaceAgain: hasLineAgain } = new CutThings('zezar-cut-todos');
