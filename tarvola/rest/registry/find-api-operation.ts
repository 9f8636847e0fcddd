import { type ApiOperation, apiOperations } from './api-operations';
import { templatePattern } from './path-template';

const matchers = apiOperations.map((operation) => ({ operation, pattern: templatePattern(operation.path) }));

/** Tells a request's operation by its method and path; host and query play no part. */
export function findApiOperation(request: { method: string; url: string }): ApiOperation | undefined {
  const { pathname } = new URL(request.url, 'http://placeholder.invalid');
  return matchers.find(({ operation, pattern }) => operation.method === request.method && pattern.test(pathname))
    ?.operation;
}
