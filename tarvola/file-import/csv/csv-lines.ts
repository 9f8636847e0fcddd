const pieceSize = 512 * 1024;

/** A file's lines, a piece at a time: a whole file may not fit into one string, and the page has to keep answering. */
export async function* linesOf(file: Blob): AsyncGenerator<string[]> {
  const decoder = new TextDecoder();
  let unfinished = '';
  /** A carriage return that ends a piece may be half of a line end. */
  let held = '';
  for (let start = 0; start < file.size; start += pieceSize) {
    const bytes = await file.slice(start, start + pieceSize).arrayBuffer();
    const isLast = start + pieceSize >= file.size;
    const text = held + decoder.decode(bytes, { stream: !isLast });
    held = text.endsWith('\r') && !isLast ? '\r' : '';
    const lines = text.slice(0, text.length - held.length).split(/\r\n|\n|\r/);
    lines[0] = unfinished + lines[0];
    unfinished = lines.pop() ?? '';
    yield lines;
  }
  yield [unfinished];
}

/** Splits lines into cells. A cell that begins with a quote may hold separators, doubled quotes and line breaks. */
export class CellSplitter {
  private cells: string[] = [];
  /** What has been read of a quoted cell that is not closed yet. */
  private quoted?: string;

  constructor(private readonly separator: string) {}

  get isInsideQuotes(): boolean {
    return this.quoted !== undefined;
  }

  /** The cells of the row that this line ends; nothing when the row goes on in the next line. */
  split(line: string): string[] | undefined {
    if (!this.isInsideQuotes && !line.includes('"')) return line.split(this.separator);

    for (let position = 0; position <= line.length;) {
      if (!this.isInsideQuotes && line[position] === '"') {
        this.quoted = '';
        position++;
      }
      if (this.isInsideQuotes) {
        const closing = closingQuote(line, position);
        this.quoted += line.slice(position, closing).replaceAll('""', '"');
        if (closing === undefined) {
          this.quoted += '\n';
          return undefined;
        }
        position = closing + 1;
      }
      const separator = line.indexOf(this.separator, position);
      const end = separator < 0 ? line.length : separator;
      this.cells.push((this.quoted ?? '') + line.slice(position, end));
      this.quoted = undefined;
      position = end + 1;
    }
    return this.cells.splice(0);
  }
}

function closingQuote(line: string, from: number): number | undefined {
  let index = line.indexOf('"', from);
  while (index >= 0 && line[index + 1] === '"') index = line.indexOf('"', index + 2);
  return index < 0 ? undefined : index;
}
