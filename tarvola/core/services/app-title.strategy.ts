/*
 * Gives the document the title of the route, with its first letter capitalized. A route for which
 * `buildTitle` finds no title gets `defaultTitle` instead.
 */
import { inject, Injectable } from '@angular/core';
import { Title } from '@angular/platform-browser';
import { type RouterStateSnapshot, TitleStrategy } from '@angular/router';
import { capitalizeFirstLetter } from '#common/text';

@Injectable({ providedIn: 'root' })
export class AppTitleStrategy extends TitleStrategy {
  readonly defaultTitle = 'Tarvola';
  private readonly title = inject(Title);

  override updateTitle(state: RouterStateSnapshot): void {
    this.title.setTitle(capitalizeFirstLetter(this.buildTitle(state) ?? this.defaultTitle));
  }
}
