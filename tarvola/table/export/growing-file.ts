/** A file in the making. The browser keeps what is written, on the disk when it is much, so the page's memory stays free. */
export class GrowingFile {
  private readonly kept: Blob[] = [];
  private recent: (string | Uint8Array<ArrayBuffer>)[] = [];
  private recentLength = 0;

  /** Many files may grow side by side, and the page holds the latest of each up to the given length. */
  constructor(private readonly handOverLength = 2 ** 18) {}

  async write(part: string | Uint8Array<ArrayBuffer>): Promise<void> {
    this.recent.push(part);
    this.recentLength += part.length;
    if (this.recentLength < this.handOverLength) return;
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
