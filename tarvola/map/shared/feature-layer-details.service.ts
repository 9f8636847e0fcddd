import { Injectable, signal } from '@angular/core';

/** Knows which feature layer has its details open in the layers card. */
@Injectable({ providedIn: 'root' })
export class FeatureLayerDetailsService {
  private readonly key = signal<string | undefined>(undefined);

  readonly selectedKey = this.key.asReadonly();

  open(key: string): void {
    this.key.set(key);
  }

  close(): void {
    this.key.set(undefined);
  }
}
