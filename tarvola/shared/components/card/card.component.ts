import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  contentChild,
  input,
  output,
  signal,
  TemplateRef,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { DeploymentInfographicComponent } from '../deployment-infographic/deployment-infographic.component';
import { currentValue, type HeaderIconButton } from './header-icon-button';

const themeColors = ['primary', 'accent', 'warn'];

/**
 * The frame of panels and dialogs. Content goes into the slots `header`, `body` and `footer`; further header buttons
 * into a direct child `<ng-template #cardButtons>`. `--card-padding` sets the body's padding.
 */
@Component({
  selector: 'quillmark-card',
  imports: [DeploymentInfographicComponent, MatButtonModule, MatIconModule, MatTooltipModule, NgTemplateOutlet],
  templateUrl: './card.component.html',
  styleUrl: './card.component.scss',
  host: { class: 'surface', '[class.shadow-margin]': 'shadowMargin()', '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CardComponent {
  readonly title = input<string | null>();
  readonly subTitle = input<string | null>();
  readonly headerIconButtons = input<readonly HeaderIconButton[]>();
  readonly showHeader = input(true, { transform: booleanAttribute });
  readonly displayCollarDeploymentInfographic = input(false, { transform: booleanAttribute });
  readonly shadowMargin = input(false, { transform: booleanAttribute });
  readonly displayClose = input(false, { transform: booleanAttribute });
  readonly showResize = input(false, { transform: booleanAttribute });
  readonly closeIcon = input('close');

  readonly closed = output();
  /** The new full-screen state; changing the card's size is up to the host. */
  readonly resized = output<boolean>();

  readonly isFullScreen = signal(false);

  protected readonly cardButtons = contentChild('cardButtons', { read: TemplateRef, descendants: false });
  protected readonly currentValue = currentValue;

  protected tooltipOf(button: HeaderIconButton): string {
    const whileDisabled = button.isDisabled?.() && currentValue(button.disabledHoverText);
    return whileDisabled || currentValue(button.hoverText) || '';
  }

  protected colorOf({ color = 'primary', isDisabled }: HeaderIconButton): string | null {
    if (isDisabled?.()) {
      return null;
    }
    return themeColors.includes(color) ? `var(--color-${color})` : color;
  }

  /** Disabled buttons stay interactive for the sake of their tooltips, so their clicks arrive here too. */
  protected press(button: HeaderIconButton, event: MouseEvent): void {
    if (!button.isDisabled?.()) {
      button.onClick(event);
    }
  }

  protected toggleFullScreen(): void {
    this.isFullScreen.update((isFullScreen) => !isFullScreen);
    this.resized.emit(this.isFullScreen());
  }
}
