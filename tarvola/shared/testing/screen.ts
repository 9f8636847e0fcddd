import type { ComponentType } from '@angular/cdk/portal';
import { MATERIAL_ANIMATIONS } from '@angular/material/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { expect, vi } from 'vitest';
import { WAIT_LIMIT } from '#common/testing/limits';
import type { DialogDataOf } from '../dialog/dialog-content';
import { DialogService } from '../dialog/dialog.service';
import { provideMaterialDefaults } from '../theme/material-defaults';

/** Providers for a test that shows Material components. */
export const screenProviders = [
  provideMaterialDefaults(),
  { provide: MATERIAL_ANIMATIONS, useValue: { animationsDisabled: true } },
];

/** Lets rendering, and what it sets off, run to the end. */
export async function settle(): Promise<void> {
  TestBed.tick();
  await new Promise((resolve) => setTimeout(resolve));
  TestBed.tick();
}

/** Repeats a check until it passes, and gives what it has found. */
export function eventually<Value>(check: () => Value): Promise<Value> {
  return vi.waitFor(check, { timeout: WAIT_LIMIT });
}

export async function render<View>(
  view: ComponentType<View>,
  inputs: Record<string, unknown> = {},
): Promise<ComponentFixture<View>> {
  const fixture = TestBed.createComponent(view);
  await setInputs(fixture, inputs);
  return fixture;
}

export async function setInputs(fixture: ComponentFixture<unknown>, inputs: Record<string, unknown>): Promise<void> {
  for (const [name, value] of Object.entries(inputs)) {
    fixture.componentRef.setInput(name, value);
  }
  await settle();
}

/** Opens a dialog; `result()` waits until it has closed. */
export async function openDialog<Content>(content: ComponentType<Content>, data?: DialogDataOf<Content>) {
  const handle = TestBed.inject(DialogService).open(content, { data });
  const results = emitted<unknown>(handle.afterClosed());
  await settle();
  const result = () =>
    eventually(() => {
      expect(results).not.toHaveLength(0);
      return results[0];
    });
  return { handle, result };
}

/** A list that fills with the values of an output or a stream. */
export function emitted<Value>(source: { subscribe(listener: (value: Value) => void): unknown }): Value[] {
  const values: Value[] = [];
  source.subscribe((value) => values.push(value));
  return values;
}

/** The visible text of each match, without the names of its icons. */
export function texts(selector: string): string[] {
  return Array.from(document.querySelectorAll(selector), (element) => {
    const copy = document.importNode(element, true);
    copy.querySelectorAll('mat-icon').forEach((icon) => icon.remove());
    return copy.textContent.replace(/\s+/g, ' ').trim();
  });
}

export function find<Found extends HTMLElement = HTMLElement>(selector: string): Found {
  const found = document.querySelector<Found>(selector);
  if (!found) {
    throw new Error(`Nothing matches ${selector}`);
  }
  return found;
}

const controls = 'button, mat-option, mat-list-option, [role="tab"], label';

/** The last button, option, tab or label with that text or accessible name; overlays come last in the page. */
export function control(name: string): HTMLElement {
  const names = texts(controls);
  const found = [...document.querySelectorAll<HTMLElement>(controls)].findLast(
    (element, index) => names[index] === name || element.getAttribute('aria-label') === name,
  );
  if (!found) {
    throw new Error(`No control is named "${name}"; there are: ${names.join(', ')}`);
  }
  return found;
}

export async function click(target: string | HTMLElement): Promise<void> {
  (typeof target === 'string' ? control(target) : target).click();
  await settle();
}

/** Replaces a field's text. */
export async function type(selector: string, text: string): Promise<void> {
  const field = find<HTMLInputElement>(selector);
  field.focus();
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
  field.dispatchEvent(new Event('change', { bubbles: true }));
  await settle();
}

const keyCodes = { Enter: 13, Escape: 27, ArrowRight: 39, ArrowDown: 40, ',': 188 };

/** Presses and releases a key where the focus is. */
export async function press(key: keyof typeof keyCodes): Promise<void> {
  for (const event of ['keydown', 'keyup']) {
    const options = { key, keyCode: keyCodes[key], bubbles: true, cancelable: true };
    document.activeElement?.dispatchEvent(new KeyboardEvent(event, options));
    await settle();
  }
}

/** Drags an element that has the pointer-drag directive. */
export async function drag(element: HTMLElement, x: number, y = 0): Promise<void> {
  element.setPointerCapture = () => {};
  element.dispatchEvent(new MouseEvent('pointerdown'));
  element.dispatchEvent(new MouseEvent('pointermove', { clientX: x, clientY: y }));
  element.dispatchEvent(new MouseEvent('lostpointercapture'));
  await settle();
}

/** False when the window would ask the user first. */
export function mayWindowClose(): boolean {
  return window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
}
