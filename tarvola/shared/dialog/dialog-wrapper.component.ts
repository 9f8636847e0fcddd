/*
 * Draws the frame in which a dialog's own component lives, and keeps that dialog named, within the
 * window and resizable. DialogService opens it with DialogFrameData; on init it creates the real
 * component with its own data and passes the instance back through originalInstance$. A resize
 * starts by storing the measured size, from which each later drag step computes the pane's new
 * one. The flags for typed input and for saving are read from outside too, and staysOpen uses the
 * first to decide whether "Back" may close the dialog.
 */
import { CdkDrag, CdkDragHandle } from '@angular/cdk/drag-drop';
import { Location } from '@angular/common';
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  Injector,
  signal,
  viewChild,
  ViewContainerRef,
  type OnInit,
} from '@angular/core';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { ComponentType } from '@angular/cdk/portal';
import { MAT_DIALOG_DATA, MatDialogRef, MatDialogState } from '@angular/material/dialog';
import { ReplaySubject } from 'rxjs';
import { clamp } from '#common/clamp';
import { observeSize } from '../layout/observe-size';
import { PointerDragDirective, type Travel } from '../pointer-drag/pointer-drag.directive';
import { isWithinResizeBounds, resizedPaneSize, type Size } from './pane-size';

export interface DialogFrameData<Content> {
  originalComponent: ComponentType<Content>;
  originalData: unknown;
  /**
   * Keeps the dialog open on "Back" even before anything was typed.
   */
  hasSave: boolean;
  resizable: boolean;
}

/** The frame around every dialog's own component. */
@Component({
  selector: 'quillmark-dialog-wrapper',
  imports: [CdkDrag, CdkDragHandle, MatProgressBarModule, MatTooltipModule, PointerDragDirective],
  templateUrl: './dialog-wrapper.component.html',
  styleUrl: './dialog-wrapper.component.scss',
  host: { '(input)': 'isFilledIn = true' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DialogWrapperComponent<Content> implements OnInit {
  /** Gives the dialog's own component before it is drawn, which may already use its outputs. */
  readonly originalInstance$ = new ReplaySubject<Content>(1);
  /** The result is being stored, and must not change meanwhile. */
  readonly isSaving = signal(false);
  /** Something was typed. */
  isFilledIn = false;

  readonly frameData = inject<DialogFrameData<Content>>(MAT_DIALOG_DATA);
  private readonly dialogRef = inject(MatDialogRef);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyRef = inject(DestroyRef);
  private readonly drag = viewChild.required(CdkDrag);
  private readonly outlet = viewChild.required('outlet', { read: ViewContainerRef });
  private startSize: Size = { width: 0, height: 0 };

  constructor() {
    // Location outlives the dialog, so the subscription has to end with the frame.
    const visits = inject(Location).subscribe(() => this.goBack());
    this.destroyRef.onDestroy(() => visits.unsubscribe());
  }

  ngOnInit(): void {
    // The content asks for the same MAT_DIALOG_DATA token as the frame, and this injector answers
    // it with the content's own data. Everything else, such as MatDialogRef, still comes from the
    // parent, so the content closes this very dialog.
    const injector = Injector.create({
      parent: this.injector,
      providers: [{ provide: MAT_DIALOG_DATA, useValue: this.frameData.originalData }],
    });
    observeSize(this.element, this.destroyRef, () => this.moveInside());
    const { instance } = this.outlet().createComponent(this.frameData.originalComponent, { injector });
    this.originalInstance$.next(instance);
    // The heading belongs to the content's template and is not in the DOM before the first render.
    afterNextRender(() => this.nameAfterHeading(), { injector: this.injector });
  }

  protected startResize(): void {
    const { width, height } = this.element.getBoundingClientRect();
    this.startSize = { width: Math.round(width), height: Math.round(height) };
  }

  protected resize(travel: Travel): void {
    const pane = this.element.closest<HTMLElement>('.cdk-overlay-pane');
    const size = resizedPaneSize(this.startSize, travel);
    const { clientWidth, clientHeight } = document.documentElement;
    // A step that leaves the bounds in either direction is dropped whole, and the pane keeps the
    // last size that fitted.
    if (pane && isWithinResizeBounds(size, { width: clientWidth, height: clientHeight })) {
      // The limits move along with the size, as the configured ones, such as a maxHeight of 98dvh,
      // would otherwise cap it.
      pane.style.width = pane.style.maxWidth = `${size.width}px`;
      pane.style.height = pane.style.maxHeight = `${size.height}px`;
    }
  }

  /** The browser's "Back" closes a dialog as Escape does, but costs nobody what was entered. */
  staysOpen(): boolean {
    return this.isOpen() && (this.frameData.hasSave || this.isFilledIn || Boolean(this.dialogRef.disableClose));
  }

  private goBack(): void {
    // Closing without a result makes the opener see a cancel.
    if (this.isOpen() && !this.staysOpen()) this.dialogRef.close();
  }

  /** A dialog that is closing has its result already. */
  private isOpen(): boolean {
    return this.dialogRef.getState() === MatDialogState.OPEN;
  }

  /** A dialog that was dragged aside grows past the window's edge, and would take its title and buttons with it. */
  private moveInside(): void {
    const { left, top, width, height } = this.element.getBoundingClientRect();
    const { clientWidth, clientHeight } = document.documentElement;
    // How far to shift, 0 when the edge is inside. With a window 1000 wide, a dialog 400 wide at
    // left 700 may start at 600 at the latest, so x is -100. One wider than the window gets the
    // limit 0, which keeps its left edge in view.
    const x = clamp(left, 0, Math.max(0, clientWidth - width)) - left;
    const y = clamp(top, 0, Math.max(0, clientHeight - height)) - top;
    if (x || y) {
      // The shift is added to what the user has dragged so far, since the drag position counts
      // from the dialog's original place.
      const position = this.drag().getFreeDragPosition();
      this.drag().setFreeDragPosition({ x: position.x + x, y: position.y + y });
    }
  }

  /** Lets screen readers announce the dialog by its title. */
  private nameAfterHeading(): void {
    const container = this.element.closest('.mat-mdc-dialog-container');
    const heading = this.element.querySelector('h1, h2, h3');
    if (heading) {
      // A heading that has an id keeps it; the dialog's id makes the new one differ between open
      // dialogs.
      heading.id ||= `${this.dialogRef.id}-title`;
      container?.setAttribute('aria-labelledby', heading.id);
    } else if (!container?.hasAttribute('aria-label')) {
      container?.setAttribute('aria-label', 'Dialog');
    }
  }
}
