/** Tells the process that started the tests how many files are done. */
export default class ProgressReporter {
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
}
