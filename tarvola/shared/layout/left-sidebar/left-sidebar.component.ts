import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, contentChild, inject, input, TemplateRef } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { Router } from '@angular/router';
import { CardComponent } from '../../components/card/card.component';
import { CollapsibleSidebar } from '../collapsible-sidebar';

const routesWithWhiteToggle = ['/map', '/commands'];

/**
 * A collapsible card. Content inside `<ng-template #body>` ends when the card is hidden and starts afresh when it is
 * shown; plain content only leaves the page meanwhile. `<ng-template #headerButtons>` adds buttons to the header.
 */
@Component({
  selector: 'quillmark-left-sidebar',
  imports: [CardComponent, MatIconModule, NgTemplateOutlet],
  templateUrl: './left-sidebar.component.html',
  styleUrl: './left-sidebar.component.scss',
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LeftSidebarComponent extends CollapsibleSidebar {
  readonly title = input<string>();

  protected readonly headerButtons = contentChild('headerButtons', { read: TemplateRef, descendants: false });
  protected readonly body = contentChild('body', { read: TemplateRef, descendants: false });
  private readonly router = inject(Router);

  protected hasWhiteToggle(): boolean {
    return routesWithWhiteToggle.includes(this.router.url);
  }
}
