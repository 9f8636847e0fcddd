/*
 * Checks the REST side of the item service against a fake HTTP backend: how a new group is
 * completed, and how a refused edit is reported. The snackbar interceptor is the real one, so the
 * second test covers the message that the user gets to see.
 */
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { EMPTY } from 'rxjs';
import { beforeEach, expect, test, vi } from 'vitest';
import { AuthService } from '#web/core/auth/auth.service';
import { apiOperationSnackbarInterceptor } from '#web/rest/interceptors/api-operation-snackbar.interceptor';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ItemRestService } from './item-rest.service';

const snackbar = { error: vi.fn(), success: vi.fn() };

// The auth service is reduced to an event stream that ends at once, and the snackbar to spies that
// the tests can question.
beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([apiOperationSnackbarInterceptor])),
      provideHttpClientTesting(),
      { provide: AuthService, useValue: { keycloakEvents$: EMPTY } },
      { provide: SnackbarService, useValue: snackbar },
    ],
  });
});

test('a new group of which the cloud tells the number alone is whole', () => {
  const added = vi.fn();
  TestBed.inject(ItemRestService)
    .add('animalGroup', { name: 'North', membersIds: [101] })
    .subscribe(added);
  const http = TestBed.inject(HttpTestingController);
  // The answer has no role, which is what makes the service read the group again before it emits.
  http.expectOne({ method: 'POST' }).flush({ id: 7 });
  const whole = { id: 7, name: 'North', membersIds: [101], role: 'OWNER' };
  http.expectOne({ method: 'GET', url: '/user/animals/groups/7' }).flush(whole);
  // Exactly one emission, and it is the record that was read, not the short answer to the POST.
  expect(added).toHaveBeenCalledExactlyOnceWith(whole);
});

test('whoever edits a collar is told that the access to it has been withdrawn', () => {
  const failure = vi.fn();
  // No method is named in the expectation below, so it takes whichever request the update sends
  // first to this address.
  TestBed.inject(ItemRestService).update('collar', { id: 4 }, false, { name: 'Nova' }).subscribe({ error: failure });
  TestBed.inject(HttpTestingController)
    .expectOne('/web/devices/collars/4')
    .flush({ message: 'You need the role DEVICE_MANAGER.' }, { status: 403, statusText: 'Forbidden' });
  expect(failure).toHaveBeenCalledOnce();
  // The user sees the general wording once, not the text of the server.
  expect(snackbar.error).toHaveBeenCalledExactlyOnceWith("You don't have the required permissions.");
});
