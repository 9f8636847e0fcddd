/*
 * Builds the header, name and contents of JSON exports and hands the file to the browser.
 */
import { downloadBlob, fileNameTimestamp } from './download';

/** The header of an exported JSON file. */
export function exportMetadata(labels: { deviceLabel: string; exportSourceLabel: string }) {
  return { device: labels.deviceLabel, 'created at': new Date(), 'exported from': labels.exportSourceLabel };
}

export function telemetryFileName(label: string | null | undefined, suffix: string | number): string {
  // Dropping everything but ASCII letters and digits also removes path characters: "../Collar #"
  // with 7 gives "Telemetry-Collar7". The suffix is not filtered.
  return `Telemetry-${(label || 'Device').replace(/[^A-Za-z0-9]+/g, '')}${suffix}`;
}

export function exportTelemetryJson(name: string, data: unknown): void {
  const blob = new Blob([JSON.stringify(data, null, 2)], { type: 'application/json;charset=utf-8' });
  downloadBlob(blob, `${name}-${fileNameTimestamp()}.json`);
}
