/*
 * Builds a module base class whose `forRoot` registers the configuration factory under the
 * package's own token, and whose constructor guards the set-up. Both guards run when Angular
 * creates the module, so a wrong import fails at start-up.
 */
import { HttpClient } from '@angular/common/http';
import { inject, type ModuleWithProviders, type Type } from '@angular/core';
import type { ApiConfiguration } from './api-configuration';
import type { ApiPackage } from './api-package';

/** The base of a package's module, which gives all classes of the package one shared configuration. */
export function apiModule(owner: ApiPackage) {
  return class {
    static forRoot<Module>(
      this: Type<Module>,
      configurationFactory: () => ApiConfiguration,
    ): ModuleWithProviders<Module> {
      // `this` is the class that `forRoot` is called on, so a subclass registers itself and not
      // this base.
      return { ngModule: this, providers: [{ provide: owner.ApiConfiguration, useFactory: configurationFactory }] };
    }

    constructor() {
      // `new.target` is the subclass being created. `skipSelf` starts the search in the parent
      // injector; without it the module would look up itself while it is still being built.
      if (inject(new.target, { optional: true, skipSelf: true })) {
        throw new Error('ApiModule is already loaded. Import in your base AppModule only.');
      }
      if (!inject(HttpClient, { optional: true })) {
        throw new Error('You need to import the HttpClientModule in your AppModule.');
      }
    }
  };
}
