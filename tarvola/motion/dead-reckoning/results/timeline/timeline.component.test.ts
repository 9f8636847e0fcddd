/*
 * Checks that the timeline holds a dragged window back until the pointer is released, and then
 * moves its ends to fixes.
 */
import { By } from '@angular/platform-browser';
import { TestBed } from '@angular/core/testing';
import { expect, onTestFinished, test, vi } from 'vitest';
import { find, screenProviders } from '#web/shared/testing/screen';
import { fakeCharts } from '../../../testing/fake-charts';
import { at, fixAt } from '../../../testing/motion-records';
import { toSpan } from '../../../time/time-span';
import { TimelineComponent } from './timeline.component';

test('a dragged window is committed, on fixes, only when the pointer is released', async () => {
  TestBed.configureTestingModule({ providers: [screenProviders, fakeCharts().provider] });
  const fixture = TestBed.createComponent(TimelineComponent);
  fixture.componentRef.setInput('fixes', [0, 10, 20, 30].map(fixAt));
  await fixture.whenStable();
  // Comes after the first render has settled, so that rendering runs on the real clock.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());

  const slider = find('ngx-slider');
  // Behaves like the real slider, which keeps presses to itself. The component has to notice the
  // press all the same.
  slider.addEventListener('pointerdown', (event) => event.stopPropagation());
  slider.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }));
  const moved = toSpan({ start: at(8), end: at(22) });
  fixture.debugElement.query(By.css('desktop-time-slider')).triggerEventHandler('moved', moved);
  // Far longer than the 150 ms rest that commits a move made without a pressed pointer.
  vi.advanceTimersByTime(1000);
  expect(fixture.componentInstance.zoomRange()).toBeUndefined();

  window.dispatchEvent(new MouseEvent('pointerup'));
  // 8 is nearer to 10 than to 0, and 22 is nearer to 20 than to 30.
  expect(fixture.componentInstance.zoomRange()).toEqual({ start: at(10), end: at(20) });
});
