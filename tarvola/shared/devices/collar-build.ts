/** The build that a collar is being given, else the one that it has. */
export function collarBuild<Build>(
  collar: { buildInProduction?: Build | null; currentBuild?: Build | null } | null | undefined,
): Build | undefined {
  return collar?.buildInProduction ?? collar?.currentBuild ?? undefined;
}
