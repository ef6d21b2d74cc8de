/** Keeps the timer's runs and the user's apart: the later one fails at once. */
export class OneRunAtATime {
  syncInProgress = false;

  constructor(private readonly logTag: string) {}

  async run<Result>(work: () => Promise<Result>): Promise<Result> {
    if (this.syncInProgress) throw new Error('同步正在进行中');
    this.syncInProgress = true;
    console.log(`${this.logTag} 开始同步...`);
    try {
      const result = await work();
      console.log(`${this.logTag} 同步完成:`, result);
      return result;
    } catch (error) {
      console.error(`${this.logTag} 同步失败:`, error);
      throw error;
    } finally {
      this.syncInProgress = false;
    }
  }
}
