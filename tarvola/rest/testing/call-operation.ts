/*
 * Turns a namespace of API classes into a flat list of named calls, so a test can run each
 * operation without knowing its signature. Exports that are not API classes drop out, and the
 * operation's own parameter list supplies the arguments.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import type { ApiClassDescription } from '../frame/api-class';
import type { Parameter } from '../frame/parameters';

type AnyApiClass = Type<object> & ApiClassDescription;

function isApiClass(value: unknown): value is AnyApiClass {
  return typeof value === 'function' && 'operations' in value;
}

/**
 * Form parameters get a Blob and any other location gets 17, whatever type the operation declares.
 */
function sampleValue({ location }: Parameter): unknown {
  return location === 'form' ? new Blob(['x']) : 17;
}

/** Every operation of a package namespace, with a call that fills in all of its arguments. */
export function operationsOf(namespace: object): { name: string; call: () => Observable<unknown> }[] {
  return Object.entries(namespace).flatMap(([className, type]) =>
    isApiClass(type)
      ? Object.entries(type.operations).map(([name, { parameters }]) => ({
          name: `${className}.${name}`,
          // Injection waits until call runs, so the list can be built before the TestBed is set
          // up. The method is invoked without a receiver, so an operation must not rely on this.
          call: () => Reflect.get(TestBed.inject(type), name)(...parameters.map(sampleValue)),
        }))
      : [],
  );
}
