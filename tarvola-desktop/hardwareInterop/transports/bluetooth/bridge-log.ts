/**
 * Prints time-stamped bridge messages, and only while logging is switched on.
 */
let isLogging = false;

export function setBleBridgeLog(isOn: boolean): void {
  isLogging = isOn;
}

export function log(message: string): void {
  if (isLogging) console.log(`[Bridge ${new Date().toTimeString().slice(0, 8)}] ${message}`);
}
