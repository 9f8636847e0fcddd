/**
 * Every 3-D view prepares the library's post effects, whose texture sizes are "expr(…)" texts that it compiles with
 * `new Function`. The pages' content security policy refuses that. No chart of ours turns a post effect on, so the
 * sizes can go.
 */
export function dropSizeExpressions(description: object): void {
  for (const [name, value] of Object.entries(description)) {
    if (typeof value === 'string' && value.startsWith('expr(')) Reflect.deleteProperty(description, name);
    else if (typeof value === 'object' && value !== null) dropSizeExpressions(value);
  }
}
