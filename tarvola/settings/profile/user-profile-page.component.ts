/*
 * Gives its template the `user` of `UserService` to show, in a centred column at most 480px wide;
 * it holds no form and saves nothing.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { UserService } from '#web/items/user/user.service';
import { CardComponent } from '#web/shared/components/card/card.component';

@Component({
  selector: 'quillmark-user-profile-page',
  imports: [CardComponent, MatInputModule],
  templateUrl: './user-profile-page.component.html',
  styles: ':host { display: block; max-width: 480px; margin: 0 auto; padding: 48px var(--page-gap) }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserProfilePageComponent {
  protected readonly user = inject(UserService).user;
}
