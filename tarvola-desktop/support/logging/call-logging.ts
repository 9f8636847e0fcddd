import { printed } from '../failures/failure-text';
import { logDurationString } from './log-duration';

interface NamedClass {
  readonly name: string;
}
type Operation<Args extends unknown[], Result> = (...args: Args) => Result;
type Descriptor<Args extends unknown[], Result> = TypedPropertyDescriptor<Operation<Args, Result>>;

/** `AppService.boot` has the tag "App.boot". Bundlers put an underscore before a class that names itself. */
const tagOf = (target: NamedClass, name: string) => `${target.name.replace(/^_|(Service|Util)$/g, '')}.${name}`;

/** The decorators that log calls of static operations. None of them changes a result or a failure. */
export function callLogging(log: (line: string) => void) {
  const before =
    (word: (tag: string, args: unknown[]) => string) =>
    <Args extends unknown[], Result>(target: NamedClass, name: string, descriptor: Descriptor<Args, Result>): void => {
      const operation = descriptor.value;
      if (!operation) return;
      descriptor.value = function (this: unknown, ...args) {
        log(word(tagOf(target, name), args));
        return operation.apply(this, args);
      };
    };

  const on = before((tag) => tag);
  const args = before((tag, values) => `${tag} ${values.map((value) => printed(value ?? '')).join(',')}`);

  function done<Args extends unknown[], Result>(
    target: NamedClass,
    name: string,
    descriptor: Descriptor<Args, Promise<Result>>,
  ): void {
    const operation = descriptor.value;
    if (!operation) return;
    descriptor.value = async function (this: unknown, ...values) {
      const tag = tagOf(target, name);
      const start = Date.now();
      log(tag);
      const result = await operation.apply(this, values);
      log(`${tag} done in ${logDurationString(start)}`);
      return result;
    };
  }

  function onMethods(target: NamedClass & { do?: Operation<never, Promise<unknown>> }): void {
    for (const [name, descriptor] of Object.entries<PropertyDescriptor>(Object.getOwnPropertyDescriptors(target))) {
      // Methods are not enumerable, unlike static fields that happen to hold a function or a class.
      if (typeof descriptor.value !== 'function' || descriptor.enumerable) continue;
      if (name === 'do') done(target, name, descriptor);
      else on(target, name, descriptor);
      Object.defineProperty(target, name, descriptor);
    }
  }

  return { on, args, done, onMethods };
}
