/*
 * Decides at start-up what the root shows and when the application begins to load. The address is
 * read once, when the component is created: on a public page neither the user service nor any
 * loading is started from here. Otherwise an effect waits for `isReady`, which follows the phone's
 * backend in a mobile build and the sign-in elsewhere, and then calls `load()` a single time.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, Injector, untracked } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { LoggedInUserService } from '#web/core/auth/logged-in-user.service';
import { isPublicPagePath } from '#web/core/auth/public-pages';
import { environment } from '#web/core/environment/environment';
import { AppLoadService } from '../loading/app-load.service';
import { MobileLoginComponent } from '../phone/login/mobile-login.component';
import { MobileBackendService } from '../phone/mobile-backend.service';
import { MobileLogService } from '../phone/mobile-log.service';
import { MobileProgressComponent } from '../phone/progress/mobile-progress.component';
import { MobileProgressService } from '../phone/progress/mobile-progress.service';
import { IconService } from './icon.service';
import { MainLayoutComponent } from './main-layout/main-layout.component';

/** Shows a public page alone, the phone's login or the main layout, and starts loading once somebody is signed in. */
@Component({
  selector: 'quillmark-root',
  imports: [MainLayoutComponent, MobileLoginComponent, MobileProgressComponent, RouterOutlet],
  templateUrl: './app.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AppComponent {
  /**
   * Kept so that `load()` can ask for its services late: injected as fields, they would be
   * requested before anybody is signed in.
   */
  private readonly injector = inject(Injector);
  private readonly mobileBackend = inject(MobileBackendService);
  private readonly mobileLog = inject(MobileLogService);
  protected readonly mobileProgress = inject(MobileProgressService);

  protected readonly isMobile = environment.mobile;
  protected readonly isPublicPage = isPublicPagePath(location.pathname);
  // The service sends a signed-out visitor to the identity server as soon as it exists.
  private readonly user = this.isPublicPage ? undefined : inject(LoggedInUserService);
  private readonly isAuthenticated = computed(() => this.user?.isAuthenticated() ?? false);
  protected readonly isReady = this.isMobile ? this.mobileBackend.isReady : this.isAuthenticated;

  constructor() {
    if (this.isPublicPage) return;
    if (this.isMobile) void this.startMobile();

    const waiting = effect(() => {
      if (!this.isReady()) return;
      // Ends the wait before loading, so that a later change of `isReady` cannot load a second
      // time.
      waiting.destroy();
      // Angular refuses to create an effect inside a reactive context, and services requested by
      // `load()` may be created at this point.
      untracked(() => this.load());
    });
  }

  private load(): void {
    if (this.isMobile) console.info('[AppComponent] mobile backend isReady. Loading FE.');
    this.injector.get(IconService).register();
    this.injector.get(AppLoadService).init();
  }

  private async startMobile(): Promise<void> {
    console.info('[AppComponent] Starting mobile backend service...');
    // The steps run in order: the backend is set first, and progress and log are subscribed to
    // before `start()`, so that they are listening while it runs.
    await this.mobileBackend.set();
    this.mobileProgress.subscribe();
    this.mobileLog.subscribe();
    await this.mobileBackend.start();
  }
}
