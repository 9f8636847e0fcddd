/**
 * Holds the demo sign-in data; bulk collars default to DEMO_EMAIL.
 */
export const DEMO_EMAIL = 'demo@example.org';
export const COLLEAGUE_EMAIL = 'colleague@example.org';
export const DEMO_PASSWORD = 'demo';
