/*
 * Sets up the environment for tests of item services and dialogs: a signed-in user, a filled item
 * cache, a router and HTTP without a server. A test calls setUpItems once before it injects
 * anything, then drives the dialogs with `answer`.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { provideRouter } from '@angular/router';
import { EMPTY } from 'rxjs';
import { expect } from 'vitest';
import type { AnyItemDto } from '#common/records/items/any-item';
import { AuthService } from '#web/core/auth/auth.service';
import { ItemTypeHelper, type ActiveItem } from '#web/shared/kinds/item-type-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { click, eventually, screenProviders, settle } from '#web/shared/testing/screen';
import { ItemEntityServices } from '../cache/item-entity-services';
import { UserService } from '../user/user.service';

export const me = 'me@example.org';

/** Signs `me` in with these items in the cache. `notices` are the pages' own, not those of a road. */
export function setUpItems(items: Partial<Record<ActiveItem, AnyItemDto[]>> = {}) {
  const notices: string[] = [];
  const show = (text: string) => notices.push(text);
  const withdraw = (text: string) => notices.splice(notices.indexOf(text), 1);
  // Has to come before the first inject, which fixes the providers. The catch-all route lets any
  // navigation succeed, so that tests can read the router's url.
  TestBed.configureTestingModule({
    providers: [
      screenProviders,
      provideRouter([{ path: '**', children: [] }]),
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: AuthService, useValue: { getUsername: () => me, isLoggedIn: () => false, keycloakEvents$: EMPTY } },
      { provide: SnackbarService, useValue: { info: show, error: show, success: show, withdraw } },
    ],
  });
  const cache = TestBed.inject(ItemEntityServices);
  // Kinds that are not given are skipped and stay empty.
  for (const kind of ItemTypeHelper.allActive()) if (items[kind]) cache.of(kind).addAllToCache(items[kind]);
  // Own shares are recognised by this email.
  TestBed.inject(UserService).user.set({ email: me });
  return { cache, notices, http: TestBed.inject(HttpTestingController) };
}

/**
 * Throws as soon as it is called, so pass it inside a function, as in `() => refuse('no')`. The
 * type `never` lets it stand in for an answer of any type.
 */
export function refuse(message: string): never {
  throw new Error(message);
}

/** Presses a button that closes the topmost dialog, and waits for what its opener does then. */
export async function answer(button: string): Promise<void> {
  await settle();
  const { openDialogs } = TestBed.inject(MatDialog);
  // Remembered before the click, since the opener may put up another dialog straight away, as
  // "Share" does before "Proceed". Waiting for an empty list would then fail.
  const topmost = openDialogs.at(-1);
  await click(button);
  await eventually(() => expect(TestBed.inject(MatDialog).openDialogs).not.toContain(topmost));
  await settle();
}

export const idsOf = (items: readonly { id: number }[]) => items.map(({ id }) => id);
