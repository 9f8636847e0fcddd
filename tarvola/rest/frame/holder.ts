import { inject, type Type } from '@angular/core';

type Members = Readonly<Record<string, Type<unknown>>>;

/** The base of an injectable holder: each member is the application's one instance of its class. */
export function holderOf<Classes extends Members>(
  classes: Classes,
): new () => { readonly [Key in keyof Classes]: InstanceType<Classes[Key]> };
export function holderOf(classes: Members): new () => object {
  return class {
    constructor() {
      for (const [key, type] of Object.entries(classes)) {
        Object.assign(this, { [key]: inject(type) });
      }
    }
  };
}
