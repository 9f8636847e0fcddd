import { ErrorEnum } from '#common/error.enum';
import { LogUtil } from '#desktop/support/log.util';
import type { ArgumentShapes, Fields, Shape } from './shape';
import declared from './shapes.json' with { type: 'json' };

/** Made from the channel tables; check-arguments.test.ts keeps the file in step with them. */
export const argumentShapes: ArgumentShapes = declared;

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const KINDS: Partial<Record<string, (value: unknown) => boolean>> = {
  string: (value) => typeof value === 'string',
  number: Number.isFinite,
  boolean: (value) => typeof value === 'boolean',
  bytes: ArrayBuffer.isView,
  object: isRecord,
  unknown: () => true,
};

/** Results of a calibration, which the pages hand back unread. A fit that failed leaves numbers that are none. */
const UNCHECKED_FIELDS = ['optimize?', 'refineSteps', 'cost?', 'cost2?'];

const TIME_FIELDS = ['startDate', 'endDate', 'acquisitionTime', 'scts'];

/** Nothing when the value fits; else the way to the member that does not. */
type Misfit = string | undefined;
type Test = (value: unknown) => Misfit;

const where =
  (fits: (value: unknown) => boolean): Test =>
  (value) =>
    fits(value) ? undefined : '';

function testOf(shape: Shape): Test {
  if (typeof shape === 'string') return KINDS[shape] ? where(KINDS[shape]) : recordTest(argumentShapes.records[shape]);
  if ('fields' in shape) return recordTest(shape.fields);
  if ('oneOf' in shape) return where((value) => typeof value === 'string' && shape.oneOf.includes(value));
  if ('anyOf' in shape) {
    const tests = shape.anyOf.map(testOf);
    return where((value) => tests.some((test) => test(value) === undefined));
  }
  const test = testOf(shape.list);
  return (value) => {
    if (!Array.isArray(value)) return '';
    const index = value.findIndex((entry) => test(entry) !== undefined);
    return index < 0 ? undefined : `[${index}]${test(value[index])}`;
  };
}

/** Members that are not declared pass, and so does an unknown word in an optional one: the cloud may know more than we do. */
function recordTest(fields: Fields): Test {
  const checked = Object.entries(fields).filter(([field]) => !UNCHECKED_FIELDS.includes(field));
  const members = checked.map(([field, shape]) => {
    const isOptional = field.endsWith('?');
    const isOpenWord = isOptional && typeof shape === 'object' && 'oneOf' in shape;
    const name = field.replace('?', '');
    const isTime = (value: unknown) =>
      typeof value === 'string' && (value ? !Number.isNaN(Date.parse(value)) : isOptional);
    return {
      name,
      isOptional,
      test: TIME_FIELDS.includes(name) ? where(isTime) : testOf(isOpenWord ? 'string' : shape),
    };
  });
  return (value) => {
    if (!isRecord(value)) return '';
    for (const { name, isOptional, test } of members) {
      const member: unknown = Reflect.get(value, name);
      const misfit = isOptional && member == null ? undefined : test(member);
      if (misfit !== undefined) return `.${name}${misfit}`;
    }
    return undefined;
  };
}

/**
 * Answers the function that refuses arguments which are not of the channel's declared types, and else hands them on
 * with `undefined` for null, so that a handler's defaults apply.
 */
export function argumentCheck(channel: string): (args: unknown[]) => unknown[] {
  const fields = argumentShapes.channels[channel];
  const names = Object.keys(fields).map((field) => field.replace('?', ''));
  const test = recordTest(fields);
  return (args) => {
    const misfit = test(Object.fromEntries(names.map((name, index) => [name, args[index]])));
    if (misfit === undefined) return args.map((argument) => argument ?? undefined);
    LogUtil.do(`${channel} refused: ${misfit.slice(1)} is not of its declared type`);
    throw ErrorEnum.INVALID_INPUT;
  };
}
