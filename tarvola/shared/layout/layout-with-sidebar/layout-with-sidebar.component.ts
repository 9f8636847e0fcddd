/*
 * Lays out a page with a sidebar whose width is either fixed or a percentage of the viewport that
 * is remembered for the route. The inputs form a mode, and a change of mode reads the stored
 * percentage again; a drag overrides it in between. After rendering, and again when a drag ends,
 * the width is published to the shared service and announced, and a percentage is also stored and
 * emitted. The side menus keep their own collapsed state, which comes from an input when one is
 * set and otherwise from storage.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  afterRenderEffect,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  effect,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  TemplateRef,
  untracked,
  type AfterContentInit,
  type OnDestroy,
} from '@angular/core';
import { PointerDragDirective } from '../../pointer-drag/pointer-drag.directive';
import { LayoutResizeEventService } from '../layout-resize-event.service';
import { SideBarService } from '../side-bar.service';
import { RouteLayoutStorage } from './route-layout-storage';

const defaultPercent = { single: 50, multiple: 35 };
/**
 * Leaves a strip of the main area visible however wide the stored or dragged width is.
 */
const maxPercent = 97;
const fixedWidthPx = 300;
const minDraggedWidthPx = 50;

function viewportWidth(): number {
  // The larger value normally includes the scrollbar, as the vw unit of the sidebar's width does.
  return Math.max(document.documentElement.clientWidth, window.innerWidth);
}

/**
 * A page's main area with a resizable sidebar on its right and optional menus on either side. The content comes as
 * direct child templates named `table`, `single`, `multi`, `leftSide`, `leftToggle`, `rightSide` and `rightToggle`.
 */
@Component({
  selector: 'quillmark-layout-with-sidebar',
  imports: [NgTemplateOutlet, PointerDragDirective],
  templateUrl: './layout-with-sidebar.component.html',
  styleUrl: './layout-with-sidebar.component.scss',
  host: { '[class.without-vertical-padding]': 'withoutVerticalPadding()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LayoutWithSidebarComponent implements AfterContentInit, OnDestroy {
  readonly hasSideBar = input(false, { transform: booleanAttribute });
  /** The sidebar shows the `multi` template, for several selected rows, instead of `single`. */
  readonly hasMultipleSideBar = input(false, { transform: booleanAttribute });
  readonly useFixedWidthForMultipleSideBar = input(true, { transform: booleanAttribute });
  readonly isMultiResizable = input(false, { transform: booleanAttribute });
  readonly initialSidebarSizeInPercent = input<number>();
  readonly withoutVerticalPadding = input(false, { transform: booleanAttribute });
  readonly isDashboardPage = input(false, { transform: booleanAttribute });
  readonly hideSidebarCard = input(false, { transform: booleanAttribute });
  readonly hasLeftMenu = input(false, { transform: booleanAttribute });
  readonly hasRightMenu = input(false, { transform: booleanAttribute });
  readonly rightMenuWidthPx = input(320);
  /**
   * While undefined, storage and the toggle decide. A boolean is applied whenever it changes and
   * is stored as well.
   */
  readonly leftCollapsed = input<boolean>();
  readonly rightCollapsed = input<boolean>();

  /** The sidebar's width in percent of the viewport's. */
  readonly resized = output<number>();

  readonly leftCollapsedState = signal(false);
  readonly rightCollapsedState = signal(false);

  protected readonly table = contentChild('table', { read: TemplateRef, descendants: false });
  protected readonly single = contentChild('single', { read: TemplateRef, descendants: false });
  protected readonly multi = contentChild('multi', { read: TemplateRef, descendants: false });
  protected readonly leftSide = contentChild('leftSide', { read: TemplateRef, descendants: false });
  protected readonly leftToggle = contentChild('leftToggle', { read: TemplateRef, descendants: false });
  protected readonly rightSide = contentChild('rightSide', { read: TemplateRef, descendants: false });
  protected readonly rightToggle = contentChild('rightToggle', { read: TemplateRef, descendants: false });

  private readonly storage = inject(RouteLayoutStorage);
  private readonly sideBarService = inject(SideBarService);
  private readonly resizeEvents = inject(LayoutResizeEventService);
  private readonly injector = inject(Injector);

  protected readonly isFixed = computed(
    () => this.hasMultipleSideBar() && this.useFixedWidthForMultipleSideBar() && !this.isMultiResizable(),
  );

  /**
   * Each recomputation returns a new object, so a change to any of these inputs resets the
   * percentage and publishes again, even if the resulting values are equal.
   */
  private readonly mode = computed(() => ({
    isOn: this.hasSideBar(),
    isFixed: this.isFixed(),
    fallbackPercent:
      this.initialSidebarSizeInPercent() ?? defaultPercent[this.hasMultipleSideBar() ? 'multiple' : 'single'],
  }));

  /**
   * A linked signal, because a drag must be able to overwrite the derived value until the mode
   * next changes.
   */
  private readonly percent = linkedSignal(() => {
    const { fallbackPercent } = this.mode();
    // A missing entry becomes 0 and unreadable text becomes NaN; both fail the range test and give
    // the fallback. A stored 99 passes the test and is then capped to 97, while 150 is rejected.
    const stored = Number(this.storage.get('sidebar-width-percent'));
    return Math.min(stored > 0 && stored <= 100 ? stored : fallbackPercent, maxPercent);
  });

  protected readonly sidebarWidth = computed(() => (this.isFixed() ? `${fixedWidthPx}px` : `${this.percent()}vw`));

  private widthAtDragStart = 0;

  constructor() {
    this.follow(this.leftCollapsed, (collapsed) => this.setLeftCollapsed(collapsed));
    this.follow(this.rightCollapsed, (collapsed) => this.setRightCollapsed(collapsed));
    // After rendering, because listeners measure the areas.
    afterRenderEffect(() => {
      const { isOn } = this.mode();
      // Only the mode may trigger this effect. If the percentage were tracked too, every step of a
      // drag would be stored and announced.
      untracked(() => (isOn ? this.publishWidth() : this.publishNoSidebar()));
    });
  }

  /**
   * The toggle templates are content queries, which have their results by the time this hook runs.
   * The signals are set directly because the value has just come from storage and need not be
   * written back.
   */
  ngAfterContentInit(): void {
    // Without a toggle a menu that was stored as collapsed could never be opened again.
    if (this.leftCollapsed() === undefined && this.hasLeftMenu() && this.leftToggle()) {
      this.leftCollapsedState.set(this.storage.get('left-panel-collapsed') === 'true');
    }
    if (this.rightCollapsed() === undefined && this.hasRightMenu() && this.rightToggle()) {
      this.rightCollapsedState.set(this.storage.get('right-panel-collapsed') === 'true');
    }
  }

  ngOnDestroy(): void {
    // The service is shared and outlives this component, so the next page would otherwise still
    // see an open sidebar.
    this.publishNoSidebar();
  }

  setLeftCollapsed(collapsed: boolean): void {
    this.leftCollapsedState.set(collapsed);
    this.storage.set('left-panel-collapsed', collapsed);
  }

  setRightCollapsed(collapsed: boolean): void {
    this.rightCollapsedState.set(collapsed);
    this.storage.set('right-panel-collapsed', collapsed);
  }

  protected onResizeStart(sidebar: HTMLElement): void {
    this.widthAtDragStart = sidebar.offsetWidth;
  }

  protected onResizing(travel: number): void {
    // The sidebar is on the right, so moving the handle left, a negative travel, widens it. A
    // start of 500 px and a travel of -490 give 990 px, which is 99 percent of a 1000 px viewport
    // and is capped to 97.
    const width = Math.round(this.widthAtDragStart - travel);
    // A narrower width is ignored, so the sidebar keeps the last accepted one.
    if (width >= minDraggedWidthPx) {
      this.percent.set(Math.min((width * 100) / viewportWidth(), maxPercent));
    }
  }

  protected onResizeEnd(): void {
    // The new width reaches the page only with the next render, and listeners must measure after
    // that. The injector is passed because an event handler has no injection context.
    afterNextRender(() => this.publishWidth(), { injector: this.injector });
  }

  private follow(collapsed: () => boolean | undefined, apply: (collapsed: boolean) => void): void {
    effect(() => {
      const value = collapsed();
      if (value !== undefined) {
        // Untracked, so that signals read while applying the value do not become triggers of this
        // effect.
        untracked(() => apply(value));
      }
    });
  }

  private publishWidth(): void {
    this.sideBarService.isOn.set(true);
    // The fixed width is neither stored nor emitted, so it cannot replace a percentage that the
    // user chose by dragging.
    if (this.isFixed()) {
      this.sideBarService.width.set(fixedWidthPx);
    } else {
      this.sideBarService.width.set((viewportWidth() * this.percent()) / 100);
      this.storage.set('sidebar-width-percent', this.percent());
      this.resized.emit(this.percent());
    }
    // Comes last, so that listeners already find the new width in the service.
    this.resizeEvents.resizeEndedEvent$.next();
  }

  private publishNoSidebar(): void {
    this.sideBarService.isOn.set(false);
    this.sideBarService.width.set(0);
  }
}
