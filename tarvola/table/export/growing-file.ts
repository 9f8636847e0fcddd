const handOverLength = 2 ** 17;

/** A file in the making. The browser keeps what is written, on the disk when it is much, so the page's memory stays free. */
export class GrowingFile {
  private readonly kept: Blob[] = [];
  private recent: (string | Uint8Array<ArrayBuffer>)[] = [];
  private recentLength = 0;

  async write(part: string | Uint8Array<ArrayBuffer>): Promise<void> {
    this.recent.push(part);
    this.recentLength += part.length;
    if (this.recentLength >= handOverLength) await this.handOver();
  }

  async finish(type: string): Promise<Blob> {
    await this.handOver();
    return new Blob(this.kept, { type });
  }

  private async handOver(): Promise<void> {
    const blob = new Blob(this.recent);
    this.kept.push(blob);
    this.recent = [];
    this.recentLength = 0;
    // Reading back waits until the browser has taken the data, lets the page answer its user, and fails without room.
    await blob.slice(0, 1).arrayBuffer();
  }
}
