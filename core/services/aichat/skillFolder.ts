/** Where the texts of the skills lie: beside this file in the sources, and beside the built core, where the build copies them. */
export const SKILL_FOLDER = new URL('./skills/', import.meta.url);
