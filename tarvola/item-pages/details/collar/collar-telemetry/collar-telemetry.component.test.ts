import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { CollarTelemetryComponent } from './collar-telemetry.component';

test('a fence that was only looked at is no unsaved change afterwards', () => {
  TestBed.configureTestingModule({ providers: [frameProviders()] });
  const fixture = TestBed.createComponent(CollarTelemetryComponent);
  fixture.componentRef.setInput('collar', { id: 1 });
  const fences = TestBed.inject(VirtualFenceService);
  fences.initialize([{ insidePoint: { latitude: 1, longitude: 1 }, fencePoints: [] }], true);
  expect(fences.isVirtualFenceChanged()).toBe(true);

  fixture.destroy();
  expect(fences.isVirtualFenceChanged()).toBe(false);
});
