export const XML_DECLARATION = '<?xml version="1.0" encoding="UTF-8"?>';

/** `content` is markup or numbers; it is not escaped. */
export const element = (name: string, ...content: (string | number)[]): string =>
  `<${name}>${content.join('')}</${name}>`;
