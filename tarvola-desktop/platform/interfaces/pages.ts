/** All pages come from one origin that stays the same between runs, so that their storage lasts. */
export interface Pages {
  /** Serves the entry page's folder at the root, with that page for every route. Answers the root's address. */
  serveApplication(entryPage: string): string;
  /** Serves a development server on this machine at the root instead. */
  serveDevelopmentServer(port: number): string;
  /** The address of a file in the program's `assets` folder, given absolute or relative to that folder. */
  addressOf(file: string): string;
}
