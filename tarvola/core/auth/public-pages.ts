/** Address paths that open without signing in. */
export const publicPagePaths: readonly string[] = ['/unsubscribe'];

export function isPublicPagePath(path: string): boolean {
  return publicPagePaths.includes(path.toLowerCase().replace(/\/+$/, ''));
}
