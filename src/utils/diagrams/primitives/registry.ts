/*
 * Joins the type names of described nodes to the primitives that measure and draw them. The table
 * is built once when the module loads and is read-only by its type. Names with a dot need quotes,
 * and a few keys differ from the function they lead to, such as `image`. A new primitive can be
 * looked up only after it is entered here.
 */
import type { Primitive } from '../tree/types';
import { chart } from './chart/chart';
import { freeCanvas } from './containers/freeCanvas';
import { graph } from './containers/graph';
import { grid } from './containers/grid';
import { group } from './containers/group';
import { horizontalStack } from './containers/horizontalStack';
import { screen } from './containers/screen';
import { verticalStack } from './containers/verticalStack';
import { card } from './content/card';
import { avatar, badge, callout, icon } from './content/labels';
import { list } from './content/list';
import { divider, ellipse, line, rect } from './content/shapes';
import { svg } from './content/svg';
import { table } from './content/table';
import { text } from './content/text';
import { progress } from './data/progress';
import { quote } from './data/quote';
import { stat } from './data/stat';
import { steps } from './data/steps';
import { timeline } from './data/timeline';
import { button, input } from './sketch/controls';
import { imagePlaceholder } from './sketch/imagePlaceholder';
import { bottomNavigation, topNavigation } from './sketch/navigation';

/** By the `type` that a described canvas gives a node. */
export const PRIMITIVE_REGISTRY: ReadonlyMap<string, Primitive> = new Map(
  Object.entries({
    canvas: freeCanvas,
    'stack.v': verticalStack,
    'stack.h': horizontalStack,
    grid,
    group,
    screen,
    graph,

    text,
    rect,
    ellipse,
    line,
    divider,
    card,
    callout,
    badge,
    icon,
    avatar,
    list,
    table,
    svg,

    'nav.top': topNavigation,
    'nav.bottom': bottomNavigation,
    input,
    button,
    image: imagePlaceholder,

    stat,
    progress,
    chart,
    timeline,
    quote,
    steps,
  }),
);

/**
 * Gives `undefined` for an unknown type, which the caller has to handle. Because the table is a
 * `Map`, a name such as `constructor` finds nothing, where a plain object would return an
 * inherited member.
 */
export function lookupPrimitive(type: string): Primitive | undefined {
  return PRIMITIVE_REGISTRY.get(type);
}
