/*
 * Merges the overrides of nine builders into one object for the theme. The spread is shallow: if
 * two builders returned the same component key, the later would replace the earlier whole, so a
 * component's styles belong in one builder.
 */
import { buildBaseline } from './baseline';
import { buildButtons } from './buttons';
import { buildChip } from './chip';
import { buildInputs } from './inputs';
import { buildLists } from './lists';
import type { KitComponents, LookInput } from './look';
import { buildPopups } from './popups';
import { buildSlider } from './slider';
import { buildSwitch } from './switch';
import { buildTickBoxes } from './tickBoxes';

/** The look of each component of the kit that differs from the kit's own. */
export function buildComponents(look: LookInput): KitComponents {
  return {
    ...buildBaseline(look),
    ...buildButtons(look),
    ...buildSwitch(look),
    ...buildSlider(look),
    ...buildTickBoxes(look),
    ...buildInputs(look),
    ...buildPopups(look),
    ...buildLists(look),
    ...buildChip(look),
  };
}
