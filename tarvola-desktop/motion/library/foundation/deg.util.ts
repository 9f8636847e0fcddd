/**
 * Converts angles both ways without wrapping, so 540 degrees become 3π radians.
 */
export class DegUtil {
  static toRadian(degrees: number): number {
    return (degrees * Math.PI) / 180;
  }

  static fromRadian(radians: number): number {
    return (180 * radians) / Math.PI;
  }
}
