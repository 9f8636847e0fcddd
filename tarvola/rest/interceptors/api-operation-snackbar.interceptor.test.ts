/*
 * Sends requests through the snackbar interceptor against a fake backend and compares the notice
 * shown with the expected one. The table covers both ways a notice is chosen: by the registered
 * operation, and by the status alone for addresses that are not registered. The last test calls
 * the error notice function directly, without HTTP.
 */
import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { TimeoutError } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { showHttpErrorSnackbar } from '../notices/show-http-error-snackbar';
import { findApiOperation } from '../registry/find-api-operation';
import { apiOperationSnackbarInterceptor } from './api-operation-snackbar.interceptor';

// The columns are the request, the status, the message in the answer and the notice, where an
// empty notice means that nothing may be shown. The same status can end differently: a 403 on
// reading a collar stays silent, while on an unregistered address it reports missing permissions.
test.each([
  ['PUT /web/devices/collars/17', 200, '', 'success: Updated collar successfully.'],
  ['PUT /web/devices/collars/17', 500, 'Locked', 'error: Failed to update collar. Error: Locked'],
  ['GET /web/devices/collars/17', 200, '', ''],
  ['GET /web/devices/collars/17', 403, 'Needs DEVICE_MANAGER', ''],
  ['GET /web/devices/collars/17', 404, 'Gone', 'error: Resource not found.'],
  ['GET /web/devices/collars/shared-motion-files', 500, '', ''],
  ['POST /web/devices/collars', 403, 'You may request permission from its owner', ''],
  ['POST /web/devices/collars', 409, 'Taken', 'error: Failed to add collar. Error: Taken'],
  ['POST /web/devices/traps', 400, '', ''],
  ['POST /web/devices/traps', 409, '', 'error: An unknown error occurred.'],
  ['POST /web/devices/traps/tarvola/deactivate-devices', 400, 'Please confirm', ''],
  ['DELETE /user/deployments/50', 400, 'So please confirm the deletion of animal Bella.', ''],
  ['DELETE /user/deployments/50', 409, 'Locked', 'error: Failed to delete deployment. Error: Locked'],
  ['POST /device-storage/schedules/from-xml-string', 400, 'Default skip count is not supported in TARVOLA.', ''],
  ['POST /web/commands/remote', 400, 'Too long', 'error: Too long'],
  ['POST /web/commands/remote', 502, '', expect.stringContaining('may have taken the command')],
  ['POST /pyx-api/rmas', 500, '', 'error: Failed to create RMA. An unknown error occurred.'],
  ['GET /unregistered', 403, '', "error: You don't have the required permissions."],
  ['GET /unregistered', 0, '', 'error: CORS issue.'],
])('%s answered with %i "%s" shows "%s"', (line, status, message, notice) => {
  // Both kinds of notice go into one list with their kind in front, so a success shown in place of
  // an error fails the comparison.
  const shown: string[] = [];
  const show = (kind: string) => (text: string) => shown.push(`${kind}: ${text}`);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([apiOperationSnackbarInterceptor])),
      provideHttpClientTesting(),
      { provide: SnackbarService, useValue: { success: show('success'), error: show('error') } },
    ],
  });
  const [method, url] = line.split(' ');
  const error = vi.fn();
  // The request leaves only on `subscribe`, so this has to come before `expectOne`. The handler
  // also takes the expected errors, which would otherwise be reported as unhandled.
  TestBed.inject(HttpClient).request(method, url).subscribe({ error });
  TestBed.inject(HttpTestingController).expectOne(url).flush({ message }, { status, statusText: 'Any' });

  // A second notice would show up after a `|`. `toEqual` is needed because one row expects a
  // `stringContaining` matcher, which `toBe` would compare by identity.
  expect(shown.join('|')).toEqual(notice);
  // The interceptor only watches the stream, so the caller still receives the error even when a
  // notice has been shown.
  expect(error).toHaveBeenCalledTimes(status === 200 ? 0 : 1);
});

test("a time-out overrides the operation's own rule", () => {
  const snackbar = { error: vi.fn() };
  showHttpErrorSnackbar(new TimeoutError(), snackbar, findApiOperation({ method: 'GET', url: '/user/esri/token' }));
  expect(snackbar.error).toHaveBeenCalledExactlyOnceWith('Request timeout error.');
});
