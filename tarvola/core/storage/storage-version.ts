export const localStorageVersion = '1.1';

/** The name of whoever is signed in; the login pages offer it again. Stored without a user prefix. */
export const currentlyLoggedInUserKey = 'currentlyLoggedInUser';

const versionKey = 'localStorageVersion';

/** Empties local storage when its contents were written in another layout. */
export function checkLocalStorageVersion(): void {
  if (localStorage.getItem(versionKey) === localStorageVersion) return;
  localStorage.clear();
  localStorage.setItem(versionKey, localStorageVersion);
}
