/** The test by which a list of suggestions is narrowed: letter case is ignored, and no text matches all. */
export function containing(typed: string): (text: string) => boolean {
  const wanted = typed.toLowerCase();
  return (text) => text.toLowerCase().includes(wanted);
}
