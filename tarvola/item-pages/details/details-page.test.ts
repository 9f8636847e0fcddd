/*
 * Opens the animal and collar pages through a real router and reads from the resulting address
 * whether the page has stayed or given way to its list. An item either vanishes from the cache, or
 * its request fails, once through the desktop bridge and once over HTTP.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { beforeEach, expect, test } from 'vitest';
import { refuse, setUpItems } from '#web/items/testing/item-test-bed';
import { settle } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { AnimalDetailsPageComponent } from './animal/animal-details-page/animal-details-page.component';
import { CollarDetailsPageComponent } from './collar/collar-details-page/collar-details-page.component';

/**
 * With an empty template no layout is created, so only the page classes and their shared base are
 * at work.
 */
const withoutLayouts = { set: { template: '', imports: [] } };

beforeEach(() => {
  TestBed.overrideComponent(AnimalDetailsPageComponent, withoutLayouts);
  TestBed.overrideComponent(CollarDetailsPageComponent, withoutLayouts);
});

async function open(address: string) {
  const router = TestBed.inject(Router);
  // The last route catches the lists, which have no component here. Without a match the navigation
  // to /animals or /collars would fail and the address would not change.
  router.resetConfig([
    { path: 'animals/:id', component: AnimalDetailsPageComponent },
    { path: 'collars/:id', component: CollarDetailsPageComponent },
    { path: '**', children: [] },
  ]);
  await RouterTestingHarness.create(address);
  await settle();
  return router;
}

test('a page gives way to the list once its item is gone', async () => {
  const { cache } = setUpItems({ animal: [{ id: 7 }, { id: 8 }] });
  const router = await open('/animals/7');
  // The page must have found 7 in the cache once, because the base class treats only an id it has
  // shown before as gone.
  cache.animal.addAllToCache([{ id: 7 }, { id: 8 }]);
  await settle();
  expect(router.url).toBe('/animals/7');
  // This list lacks 7, which is what makes the item gone.
  cache.animal.addAllToCache([{ id: 8 }]);
  await settle();
  expect(router.url).toBe('/animals');
});

// A refusal and a missing collar both lead to the list, with the id in the query. A locked
// database says nothing about access, so the page stays.
test.each([
  ["Error invoking remote method 'item.get': unauthorized", '/collars?noAccessToCollarId=5'],
  ["Error invoking remote method 'item.get': not found", '/collars?noAccessToCollarId=5'],
  ["Error invoking remote method 'item.get': database is locked", '/collars/5'],
])('after "%s" the address is %s', async (failure, address) => {
  fakeDesktopBridge({ item: { get: () => refuse(failure) } });
  setUpItems({ collar: [{ id: 5 }] });
  expect((await open('/collars/5')).url).toBe(address);
});

// Only 403 and 404 count as no access. With 401 or 503 the question is still open, and the page
// stays.
test.each([
  [401, '/collars/5'],
  [403, '/collars?noAccessToCollarId=5'],
  [404, '/collars?noAccessToCollarId=5'],
  [503, '/collars/5'],
])('in a browser, after %d the address is %s', async (status, address) => {
  const { http } = setUpItems({ collar: [{ id: 5 }] });
  const router = await open('/collars/5');
  // The request is left unanswered until the page is open. expectOne also fails if there was more
  // than one such request.
  http.expectOne('/web/devices/collars/5').flush(null, { status, statusText: 'No' });
  await settle();
  expect(router.url).toBe(address);
});
