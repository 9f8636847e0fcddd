/*
 * Renders the layout components and checks what other code depends on: the shared sidebar state,
 * the stored settings, the outputs and the visible texts. Each test starts on the same route,
 * because the storage keys are derived from the router's URL. Most tests then change inputs or act
 * as a user would, by clicking, typing or dragging.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { beforeEach, expect, test, vi } from 'vitest';
import { click, drag, emitted, find, render, screenProviders, setInputs, texts, type } from '../testing/screen';
import { LayoutResizeEventService } from './layout-resize-event.service';
import { LayoutWithSidebarComponent } from './layout-with-sidebar/layout-with-sidebar.component';
import { LeftSidebarTabsComponent } from './left-sidebar-tabs/left-sidebar-tabs.component';
import { LeftSidebarComponent } from './left-sidebar/left-sidebar.component';
import { MultiSelectSidebarComponent } from './multi-select-sidebar/multi-select-sidebar.component';
import { SideBarService } from './side-bar.service';

/**
 * The route '/a/b?x=1#y' loses its query and fragment, and the slash inside it becomes a hyphen.
 */
const widthKey = 'a-b-sidebar-width-percent';
/**
 * A function, because the service must come from the injector of the running test.
 */
const sideBar = () => TestBed.inject(SideBarService);

beforeEach(async () => {
  // Makes one percent of the viewport equal to 10 px, which keeps the expected widths easy to
  // read.
  window.innerWidth = 1000;
  TestBed.configureTestingModule({ providers: [screenProviders, provideRouter([{ path: '**', children: [] }])] });
  await TestBed.inject(Router).navigateByUrl('/a/b?x=1#y');
});

// A width of 99 is valid but capped to 97 percent. The last three are not usable percentages, so
// the default of 50 applies.
test.each([
  ['40', 400],
  ['99', 970],
  ['0', 500],
  ['abc', 500],
  ['150', 500],
])('a stored width of %s opens the sidebar %i px wide', async (stored, width) => {
  localStorage.setItem(widthKey, stored);
  await render(LayoutWithSidebarComponent, { hasSideBar: true });
  expect(sideBar().width()).toBe(width);
});

test('a drag is capped, stored for the route and announced; leaving the page resets the shared state', async () => {
  const fixture = await render(LayoutWithSidebarComponent, { hasSideBar: true });
  // Listening starts after the first render, so the announcement made on opening is not counted
  // and only the drag's remains.
  const announced = emitted(TestBed.inject(LayoutResizeEventService).resizeEndedEvent$);
  // The drag starts from this width: 490 px to the left makes 990 px, or 99 percent, which shows
  // the cap at work.
  vi.spyOn(find('.sidebar'), 'offsetWidth', 'get').mockReturnValue(500);
  await drag(find('.resize-handle'), -490);
  expect([localStorage.getItem(widthKey), sideBar().width(), announced.length]).toEqual(['97', 970, 1]);

  fixture.destroy();
  expect([sideBar().isOn(), sideBar().width()]).toEqual([false, 0]);
});

test('the sidebar for several rows is fixed and stores nothing, unless it is made resizable', async () => {
  const fixture = await render(LayoutWithSidebarComponent, { hasSideBar: true, hasMultipleSideBar: true });
  expect([sideBar().width(), texts('.resize-handle').length, localStorage.getItem(widthKey)]).toEqual([300, 0, null]);
  await setInputs(fixture, { isMultiResizable: true });
  // Once resizable, the sidebar takes the default for several rows, 35 percent of 1000 px.
  expect([sideBar().width(), texts('.resize-handle').length]).toEqual([350, 1]);
});

/**
 * A host page is needed because the layout takes its content as templates that are its direct
 * children.
 */
@Component({
  imports: [LayoutWithSidebarComponent, LeftSidebarComponent],
  template: `
    <quillmark-layout-with-sidebar #layout hasLeftMenu>
      <ng-template #leftSide><button (click)="layout.setLeftCollapsed(true)">Menu</button></ng-template>
      <ng-template #leftToggle>Toggle</ng-template>
      <ng-template #table>
        <quillmark-left-sidebar
          ><ng-template #body><input /></ng-template
        ></quillmark-left-sidebar>
      </ng-template>
    </quillmark-layout-with-sidebar>
  `,
})
class Page {}

test('a collapsed menu stays collapsed on that route only', async () => {
  await render(Page);
  await click('Menu');
  // A second render creates a new layout, which can know about the collapsed menu only from
  // storage.
  await render(Page);
  expect(texts('.menu')).toEqual(['Toggle']);
  // The other route has its own storage key with nothing stored, so the menu starts open there.
  await TestBed.inject(Router).navigateByUrl('/other');
  await render(Page);
  expect(texts('.menu')).toEqual(['Menu']);
});

test("the left sidebar's body starts afresh after it was hidden", async () => {
  await render(Page);
  await type('input', 'typed');
  await click('Close');
  await click('Expand sidebar');
  // An empty field proves that the body was destroyed and created again, since a body that was
  // merely hidden would have kept the text.
  expect(find<HTMLInputElement>('input').value).toBe('');
});

test('sidebar tabs report only changes made by the user', async () => {
  const fixture = await render(LeftSidebarTabsComponent);
  const changes = emitted(fixture.componentInstance.tabChange);
  await setInputs(fixture, { initialTab: 'animals' });
  // This tab is already active through initialTab, so neither the input nor this click may be
  // reported.
  await click('Animals');
  await click('Collars');
  expect(changes).toEqual(['collars']);
});

test('the multi-select sidebar shows its actions in the given order while something is selected', async () => {
  const fixture = await render(MultiSelectSidebarComponent, { actions: ['showOnMap', 'showData'] });
  const clicked = emitted(fixture.componentInstance.actionClicked);
  // With nothing selected, neither the heading nor the buttons are rendered.
  expect(texts('h2, button')).toEqual([]);
  await setInputs(fixture, { selectedCount: 3 });
  // The buttons follow the order of the actions input, below a heading that shows the count.
  expect(texts('h2, button')).toEqual(['3 Items Selected', 'Show on map', 'Show data']);
  await click('Show data');
  expect(clicked).toEqual(['showData']);
});
