/** Many files may grow side by side, and the page holds the latest text of each up to this length. */
const handOverLength = 2 ** 18;

/** A file in the making. The browser keeps what is written, on the disk when it is much, so the page's memory stays free. */
export class GrowingFile {
  private readonly kept: Blob[] = [];
  private recent: string[] = [];
  private recentLength = 0;

  async write(text: string): Promise<void> {
    this.recent.push(text);
    this.recentLength += text.length;
    if (this.recentLength < handOverLength) return;
    const blob = new Blob(this.recent);
    this.kept.push(blob);
    this.recent = [];
    this.recentLength = 0;
    // Reading back waits until the browser has taken the data, lets the page answer its user, and fails without room.
    await blob.slice(0, 1).arrayBuffer();
  }

  finish(type: string): Blob {
    return new Blob([...this.kept, ...this.recent], { type });
  }
}
