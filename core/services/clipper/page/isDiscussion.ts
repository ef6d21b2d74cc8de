/** What sites call the places where people answer each other. */
const NAMES = `answers ask bbs bugs? comments community discuss discussions? foren foro forums? frage groups? issues pipermail qa
  questions? showthread talk threads? tickets? tieba topics? viewthread viewtopic wenda zhidao`;
const ADDRESS = new RegExp(`/t/|(?<![a-z])(?:${NAMES.split(/\s+/).join('|')})(?![a-z])`, 'i');

/** There, what stands below the first text is no less wanted. */
export function isDiscussion(address: string): boolean {
  return ADDRESS.test(address);
}
