export const frontendVersion = { version: '2.301.3' } as const;

export const desktopBackendVersion = { version: '0.67.5' } as const;

/** The version of the desktop package: the sum, part by part, of the versions of its two halves. */
export function combinedDesktopVersion(versions: { frontendVersion: string; desktopBackendVersion?: string }): string {
  const frontend = versions.frontendVersion.split('.');
  const backend = versions.desktopBackendVersion?.split('.') ?? [];
  if (frontend.length < 3 || backend.length < 3) return versions.frontendVersion;
  return [0, 1, 2].map((part) => Number(frontend[part]) + Number(backend[part])).join('.');
}
