/*
 * Renders the slider with a real rule and checks both the drawn bar and the window that is emitted
 * after an arrow key.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { newCameraRule } from '../../model/camera-rule';
import type { ActiveWindow } from '../period-window';
import { CameraSliderComponent } from './camera-slider.component';

// The window runs from 390 to 420. Moving the start by 15 keeps the end, so the duration shrinks
// to 15; moving the end to 435 makes it 45.
test.each([
  { handle: 'Schedule start', moved: { offset: 405, duration: 15 } },
  { handle: 'Schedule end', moved: { offset: 390, duration: 45 } },
])('a two-hour cycle that starts at 06:30 is drawn in its bar, and "$handle" moves one step', async (step) => {
  const fixture = TestBed.createComponent(CameraSliderComponent);
  fixture.componentRef.setInput('rule', { ...newCameraRule(), cycleTime: 7200, onTime: 1800 });
  fixture.componentRef.setInput('window', { offset: 390, duration: 30 });
  fixture.componentRef.setInput('startDate', '2026-03-10');
  const moves: ActiveWindow[] = [];
  fixture.componentInstance.moved.subscribe((window) => moves.push(window));
  await fixture.whenStable();
  const host: HTMLElement = fixture.nativeElement;

  const inactive = [...host.querySelectorAll<HTMLElement>('.inactive')];
  // The shown cycle begins at 360, so the window covers minutes 30 to 60 of 120, and the rest is
  // inactive.
  expect(inactive.map(({ style }) => `${style.left} ${style.width}`)).toEqual(['0% 25%', '50% 50%']);

  const handle = host.querySelector(`[aria-label="${step.handle}"]`);
  handle?.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight' }));
  // The key press only moves the handle; the window is emitted when the key is released.
  document.dispatchEvent(new KeyboardEvent('keyup'));
  expect(moves).toEqual([step.moved]);
});
