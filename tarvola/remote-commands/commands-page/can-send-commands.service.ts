/*
 * Derives one signal from the shares of the dashboard collars: a share counts if it has the user's
 * exact email and a role that passes isAtLeastDeviceManager. No collars, or collars without
 * shares, give false.
 */
import { computed, inject, Injectable } from '@angular/core';
import { isAtLeastDeviceManager } from '#web/items/shares/role-tests';
import { DashboardService } from '#web/items/user/dashboard.service';
import { UserService } from '#web/items/user/user.service';

@Injectable({ providedIn: 'root' })
export class CanSendCommandsService {
  private readonly collars = inject(DashboardService).dashboardCollars;
  private readonly email = inject(UserService).email;

  /** The user may command at least one collar. */
  readonly canSendCommands = computed(() =>
    this.collars().some(({ shares }) =>
      shares?.some(({ email, role }) => email === this.email() && isAtLeastDeviceManager(role)),
    ),
  );
}
