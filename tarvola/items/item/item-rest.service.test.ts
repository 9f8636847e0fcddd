import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { EMPTY } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { AuthService } from '#web/core/auth/auth.service';
import { apiOperationSnackbarInterceptor } from '#web/rest/interceptors/api-operation-snackbar.interceptor';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ItemRestService } from './item-rest.service';

test('whoever edits a collar is told that the access to it has been withdrawn', () => {
  const snackbar = { error: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([apiOperationSnackbarInterceptor])),
      provideHttpClientTesting(),
      { provide: AuthService, useValue: { keycloakEvents$: EMPTY } },
      { provide: SnackbarService, useValue: snackbar },
    ],
  });
  const failure = vi.fn();
  TestBed.inject(ItemRestService).update('collar', { id: 4 }, false, { name: 'Nova' }).subscribe({ error: failure });
  TestBed.inject(HttpTestingController)
    .expectOne('/web/devices/collars/4')
    .flush({ message: 'You need the role DEVICE_MANAGER.' }, { status: 403, statusText: 'Forbidden' });
  expect(failure).toHaveBeenCalledOnce();
  expect(snackbar.error).toHaveBeenCalledExactlyOnceWith("You don't have the required permissions.");
});
