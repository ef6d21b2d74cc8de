/*
 * Collects the text and the time of each sample under its name, then writes them as JSON for
 * `compare.mjs` to read back.
 */
import fs from 'node:fs';

/** What each sample becomes, and how long that takes. */
export class Results {
  results = {};

  async note(name, read) {
    const start = performance.now();
    let text;
    try {
      text = await read();
    } catch (error) {
      // A failure becomes the sample's text, so the run goes on and two states that fail
      // differently show up as a difference.
      text = `FAILED: ${error.message}`;
    }
    this.results[name] = { text: text ?? '(left to the browser)', ms: Math.round(performance.now() - start) };
    // Returns what `read` gave, so a caller may get `undefined` where the results hold the words
    // in brackets.
    return text;
  }

  write(part) {
    writePart(part, this.results);
  }
}

/**
 * `COMPARE_OUTPUT` is the beginning of a file name, not a folder: with `compared-` at its end, the
 * part `texts` goes to `compared-texts.json`.
 */
export function writePart(part, value) {
  fs.writeFileSync(`${process.env.COMPARE_OUTPUT}${part}.json`, JSON.stringify(value));
}
