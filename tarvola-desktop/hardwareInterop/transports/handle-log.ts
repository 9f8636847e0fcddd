/**
 * Holds two separate module-wide outlets for the transports: a console trace that is off until
 * switched on, and an optional logger for messages. The `Log` decorator wraps a method so that its
 * call is traced before it runs, with arguments, result and errors passed through unchanged.
 */
let doHandleLog = false;
let customLogger: ((message: string) => void) | undefined;

export function setHandleLog(isOn: boolean): void {
  doHandleLog = isOn;
}

export function setCustomHandleLogger(logger?: (message: string) => void): void {
  customLogger = logger;
}

/** For the transports' warnings and errors. */
export function customLog(message: string): void {
  customLogger?.(message);
}

export function trace(line: string): void {
  if (doHandleLog) console.log(line);
}

function describe(name: string, args: unknown[]): string {
  if (args.length === 0) return `${name}()`;
  const [device, payload] = args;
  // `Object` lets a missing device through, where `Reflect.get` would throw. Sending three bytes
  // to '7' gives `sendData("7", count: 3)`, without the bytes themselves.
  const serial = JSON.stringify(Reflect.get(Object(device), 'serialNumber'));
  if (name !== 'sendData' && name !== 'readData') return `${name}(${serial})`;
  return `${name}(${serial}, count: ${payload instanceof Uint8Array ? payload.length : payload})`;
}

/** Traces each call of a transport's method while the handle log is on. */
export function Log(_prototype: object, name: string, descriptor: PropertyDescriptor): void {
  const method: (...args: unknown[]) => unknown = descriptor.value;
  // A plain function, not an arrow, so that `this` is the transport instance.
  descriptor.value = function (this: unknown, ...args: unknown[]) {
    if (doHandleLog) trace(describe(name, args));
    return method.apply(this, args);
  };
}
