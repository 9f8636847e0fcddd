/*
 * Gives tests real motion files along with the sessions scanned from them, and helpers for numeric
 * checks. `useMotionFiles` registers its own clean-up, so it is called at the top of a test file
 * and not inside a test. All recordings of one call share a folder and are numbered by a common
 * counter.
 */
import type { Vector3 } from '#common/records/geometry';
import { writeMotionFile } from '#stand-ins/motion/motion-image';
import type { Recording } from '#stand-ins/motion/recording';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect } from 'vitest';
import { SessionImportService } from '../sessions/session-import.service';
import { RunThread } from '../thread/run.thread';

/** Answers a function that writes a recording into a temporary folder and scans it on the calling thread. */
export function useMotionFiles() {
  const folder = mkdtempSync(join(tmpdir(), 'motion-'));
  let count = 0;
  afterAll(async () => {
    // Workers end before the folder goes, so none is still reading a file in it.
    await RunThread.terminateAll();
    rmSync(folder, { recursive: true });
  });
  return async (recording: Recording) => {
    const bin = await writeMotionFile(join(folder, `${count++}.binv2`), recording);
    // The end sector is included, hence the minus one.
    const sessions = SessionImportService.do(bin, { start: 0, end: bin.numberOfSectors - 1 });
    return { bin, sessions, session: sessions[0] };
  };
}

/** Points spread evenly over a sphere. */
export function spherePoints([x, y, z]: Vector3, radius: number, count = 300): Vector3[] {
  return Array.from({ length: count }, (_, i) => {
    // Equal steps in height cut a sphere into bands of equal area. With 300 points the heights run
    // from 0.9967 down to -0.9967.
    const height = 1 - (2 * (i + 0.5)) / count;
    const ring = radius * Math.sqrt(1 - height ** 2);
    return [x + ring * Math.cos(i * 2.4), y + ring * Math.sin(i * 2.4), z + radius * height];
  });
}

export function expectClose(actual: Iterable<number> | undefined, expected: number[], digits = 4): void {
  expect([...(actual ?? [])]).toEqual(expected.map((value) => expect.closeTo(value, digits)));
}
