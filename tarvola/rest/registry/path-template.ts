/** Matches whole paths; a placeholder stands for one segment. Templates hold no characters that need escaping. */
export function templatePattern(template: string): RegExp {
  return new RegExp(`^${template.replace(/\{\w+\}/g, '[^/]+')}$`);
}
