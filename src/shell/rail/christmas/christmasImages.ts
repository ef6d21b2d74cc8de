/*
 * Gathers the Christmas pictures and maps views of the rail to them. A view without a picture
 * here, such as ai, keeps its usual icon in ChristmasIcon.
 */
import bell from './bell.svg';
import gifts from './gifts.svg';
import hat from './hat.svg';
import sleigh from './sleigh.svg';
import snowman from './snowman.svg';
import tree from './tree.svg';
import wreath from './wreath.svg';

export const CHRISTMAS_IMAGES = { gifts, wreath, snowman, sleigh, tree } as const;

/** What stands for the icons of the rail, by view. */
export const CHRISTMAS_NAV_ICONS: Readonly<Record<string, string>> = {
  notes: CHRISTMAS_IMAGES.gifts,
  todo: CHRISTMAS_IMAGES.wreath,
  calendar: bell,
  timeline: CHRISTMAS_IMAGES.snowman,
  plugins: CHRISTMAS_IMAGES.tree,
  profile: hat,
};
