/*
 * Signs the user in through the phone shell with a name and a password. `login` checks the input,
 * marks the form as busy while the call runs, and ends either by storing the name and declaring
 * the backend ready or by showing an error. The stored name fills the form next time, and
 * `MobileBackendService` looks for it before asking the shell for a signed-in user.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatInputModule } from '@angular/material/input';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { finalize } from 'rxjs';
import { RoadService } from '#web/core/bridge/road.service';
import { currentlyLoggedInUserKey } from '#web/core/storage/storage-version';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { memberOf } from '#web/shared/objects/member-of';
import { MobileBackendService } from '../mobile-backend.service';
import { MobileScreenComponent } from '../screen/mobile-screen.component';

@Component({
  selector: 'quillmark-mobile-login',
  imports: [
    AlertComponent,
    FormsModule,
    MatButtonModule,
    MatCheckboxModule,
    MatInputModule,
    MatProgressSpinnerModule,
    MobileScreenComponent,
  ],
  templateUrl: './mobile-login.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MobileLoginComponent {
  private readonly road = inject(RoadService);
  private readonly backend = inject(MobileBackendService);

  protected readonly username = signal(localStorage.getItem(currentlyLoggedInUserKey) ?? '');
  protected readonly password = signal('');
  protected readonly stayLoggedIn = signal(true);
  protected readonly isLoading = signal(false);
  protected readonly errorMessage = signal('');

  protected login(): void {
    const username = this.username().trim();
    console.info('[MobileLoginComponent] Form submitted. Username:', username);
    if (!this.username() || !this.password()) return this.errorMessage.set('Please enter both username and password.');

    this.isLoading.set(true);
    // Clears the message of an earlier attempt, which would otherwise stand there while the new
    // one runs.
    this.errorMessage.set('');
    this.road.shell.auth
      .login({ username, password: this.password(), stayLoggedIn: this.stayLoggedIn() })
      .pipe(finalize(() => this.isLoading.set(false)))
      .subscribe({
        next: () => {
          // Stored only after a successful login and before the flag is set, so whatever reacts to
          // `isReady` already finds the name.
          localStorage.setItem(currentlyLoggedInUserKey, username);
          this.backend.isReady.set(true);
        },
        // Prefers the message that the failure carries. If that is missing or empty, the fixed
        // text is shown, and `String` turns other values into text.
        error: (failure: unknown) =>
          this.errorMessage.set(String(memberOf(failure, 'message') || 'Login failed. Please check your credentials.')),
      });
  }
}
