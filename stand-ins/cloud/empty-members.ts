import type { MiddlewareHandler } from 'hono';
import { jsonText } from './route';

const emptyForms = ['itself', 'null', 'absent'] as const;
/** How answers write a member that holds nothing, be it null, an empty text or an empty list. */
export type EmptyForm = (typeof emptyForms)[number];

/** A whole test run can be set to one of them. */
const formOfRun = (): EmptyForm =>
  emptyForms.find((form) => form === process.env['TARVOLA_STAND_IN_EMPTY']) ?? 'itself';

const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null;
const isEmpty = (value: unknown) => value == null || value === '' || (Array.isArray(value) && value.length === 0);

/** The records of a list, each with every member that one of them has. */
function withAllMembers(list: unknown[]): unknown[] {
  const blank = Object.fromEntries(
    list.filter(isRecord).flatMap((one) => Object.keys(one).map((name) => [name, null])),
  );
  return list.map((one) => (isRecord(one) && !Array.isArray(one) ? { ...blank, ...one } : one));
}

function rewrite(form: EmptyForm) {
  return (_name: string, value: unknown): unknown => {
    if (Array.isArray(value)) return form === 'null' ? withAllMembers(value) : value;
    if (!isRecord(value)) return value;
    const members = Object.entries(value).map(([name, member]) => [name, isEmpty(member) ? null : member]);
    return Object.fromEntries(form === 'null' ? members : members.filter(([, member]) => member !== null));
  };
}

/** A cloud may leave out what is empty, or write it as null. This one does so when it is told to. */
export class EmptyMembers {
  form = formOfRun();

  reset(): void {
    this.form = formOfRun();
  }

  readonly middleware: MiddlewareHandler = async (context, next) => {
    await next();
    const isJson = context.res.headers.get('Content-Type')?.startsWith('application/json');
    if (this.form === 'itself' || !isJson || !context.res.ok) return;
    const answer: unknown = await context.res.json();
    context.res = jsonText(JSON.stringify(isEmpty(answer) ? null : answer, rewrite(this.form)));
  };
}
