/*
 * Draws the progress from the messages of its window. Either create message reveals the bar, so it
 * must come before the others can be seen on it.
 */
import { element } from '#desktop/platform/page/element';
import { pageMessages } from '#desktop/platform/page/page-messages';

const textArea = element('text', HTMLElement);
const bar = element('bar', HTMLElement);
const fill = element('fill', HTMLElement);

pageMessages.on('title', (title: string) => (document.title = title));
pageMessages.on('create', () => (bar.hidden = false));
pageMessages.on('createIndeterminate', () => {
  bar.classList.add('endless');
  bar.hidden = false;
});
pageMessages.on('progress', (percent: number) => {
  bar.ariaValueNow = String(percent);
  fill.style.width = `${percent}%`;
});
pageMessages.on('completed', () => bar.classList.add('completed'));
// As `textContent`, so a file name with angle brackets shows literally.
pageMessages.on('text', (text: string) => (textArea.textContent = text));
