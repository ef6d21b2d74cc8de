/** Tells the process that started the tests how many files are done, and at the end which have failed. */
export default class StepReporter {
  done = 0;
  total = 0;

  /** @param {readonly unknown[]} files */
  onTestRunStart(files) {
    this.total = files.length;
  }

  onTestModuleEnd() {
    this.done += 1;
    process.send?.({ done: this.done, total: this.total });
  }

  /**
   * An error outside the tests belongs to no file, so that running some again would hide it.
   *
   * @param {readonly import('vitest/node').TestModule[]} files
   * @param {readonly unknown[]} errors
   */
  onTestRunEnd(files, errors) {
    const failed = files.filter((file) => file.state() === 'failed').map((file) => file.relativeModuleId);
    if (errors.length === 0) process.send?.({ failed });
  }
}
