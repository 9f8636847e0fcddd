/** Text fields say by the attribute that they hold one number. */
const numberFields = 'input[type=number], input[data-decimal]';

/**
 * Takes a typed or pasted comma for the decimal point in every number field of the page. By itself, a browser in English
 * drops it, and makes 15 of "1,5".
 */
export function takeDecimalCommas(page: Document): void {
  page.addEventListener('beforeinput', (event) => {
    const { target, data } = event;
    // Several separators mean thousands.
    if (!data || !/^[^.,]*,[^.,]*$/.test(data) || !(target instanceof Element && target.matches(numberFields))) return;
    event.preventDefault();
    // A number field does not tell where its caret is, so only the browser can put the text there.
    page.execCommand('insertText', false, data.replace(',', '.'));
  });
}
