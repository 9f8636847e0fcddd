/*
 * Runs the page of the file dialog. It fetches the request, shows one folder at a time and sends
 * the typed names to the shell, whose answer decides whether to enter a folder, show a problem or
 * ask about replacing. `listing` is the folder last opened and the base for relative names, while
 * `mayReplace` tells whether the replace question is on display. The controls are wired before the
 * first folder is listed.
 */
import { element } from '../../page/element';
import { pageMessages } from '../../page/page-messages';
import type { DialogRequest, DialogStep, FolderListing } from '../dialog-request';

const folderField = element('folder', HTMLInputElement);
const nameField = element('name', HTMLInputElement);
const entries = element('entries', HTMLSelectElement);
const upButton = element('up', HTMLButtonElement);
const confirmButton = element('confirm', HTMLButtonElement);
const message = element('message', HTMLElement);

const request = await pageMessages.invoke<DialogRequest>('request');
const confirmLabel = { save: 'Save', files: 'Open', folder: 'Select' }[request.kind];
let listing: FolderListing = { folder: request.folder, entries: [] };
let mayReplace = false;

/**
 * Each new message also sets the permission to replace. Typing or selecting calls this with an
 * empty text, so a consent to replace one file never carries over to another name.
 */
function tell(text: string, asksToReplace = false): void {
  message.textContent = text;
  mayReplace = asksToReplace;
  confirmButton.textContent = asksToReplace ? 'Replace' : confirmLabel;
}

async function enter(folder: string): Promise<void> {
  try {
    listing = await pageMessages.invoke<FolderListing>('list', folder);
    tell('');
  } catch {
    // `listing` still holds the previous folder, so the lines below put the field and the entries
    // back to it.
    tell(`The folder "${folder}" cannot be opened.`);
  }
  folderField.value = listing.folder;
  upButton.disabled = !listing.parent;
  // The options follow the order of `listing.entries`, since `openSelection` looks entries up by
  // index.
  entries.replaceChildren(
    ...listing.entries.map(({ name, isFolder }) => {
      const option = new Option(isFolder ? `${name}/` : name, name);
      option.classList.toggle('folder', isFolder);
      return option;
    }),
  );
}

/** Several files are written as "one" "two". */
function typedNames(): string[] {
  const text = nameField.value.trim();
  // `"a.csv" "b.csv"` splits into the two names and blank pieces around them, which the filter
  // drops.
  if (request.kind === 'files' && text.startsWith('"')) return text.split('"').filter((name) => name.trim());
  return text ? [text] : [];
}

async function confirmNames(): Promise<void> {
  // The window closes as soon as the choice is complete, which may cut the answer off.
  const step = await pageMessages
    .invoke<DialogStep>('confirm', listing.folder, typedNames(), mayReplace)
    .catch(() => undefined);
  if (step?.type === 'problem') tell(step.text);
  if (step?.type === 'confirm-replace') tell(`"${step.name}" already exists. Replace it?`, true);
  if (step?.type === 'enter') {
    // The field held the name of the folder just entered, so the suggested name returns.
    nameField.value = request.name;
    await enter(step.folder);
  }
}

function takeSelection(): void {
  // Outside a folder dialog, selecting a folder leaves the typed name as it is.
  const names = [...entries.selectedOptions]
    .filter((option) => request.kind === 'folder' || !option.classList.contains('folder'))
    .map((option) => option.value);
  if (names.length > 0) nameField.value = names.length > 1 ? names.map((name) => `"${name}"`).join(' ') : names.join();
  tell('');
}

async function openSelection(): Promise<void> {
  // With nothing selected the index is -1 and there is no entry.
  const entry = listing.entries[entries.selectedIndex];
  if (!entry) return;
  // Selecting the file has already put its name into the field, from which `confirmNames` reads
  // it.
  if (!entry.isFolder) return confirmNames();
  // When saving, the typed file name survives the move to another folder.
  if (request.kind !== 'save') nameField.value = '';
  await enter(`${listing.folder}/${entry.name}`);
}

function onSubmit(formId: string, action: () => Promise<void>): void {
  element(formId, HTMLFormElement).addEventListener('submit', (event) => {
    // Submitting the form would otherwise load the page anew and lose its state.
    event.preventDefault();
    void action();
  });
}

onSubmit('location', () => enter(folderField.value));
onSubmit('choice', confirmNames);
upButton.addEventListener('click', () => enter(listing.parent ?? listing.folder));
nameField.addEventListener('input', () => tell(''));
entries.addEventListener('change', takeSelection);
entries.addEventListener('dblclick', openSelection);
entries.addEventListener('keydown', ({ key }) => key === 'Enter' && openSelection());
element('cancel', HTMLButtonElement).addEventListener('click', () => pageMessages.send('cancel'));
addEventListener('keydown', ({ key }) => key === 'Escape' && pageMessages.send('cancel'));

document.title = request.title;
element('filter', HTMLElement).textContent = request.filter?.name ?? '';
entries.multiple = request.kind === 'files';
nameField.value = request.name;
// `enter` handles a folder that cannot be opened itself, so the fields below are enabled in that
// case too and the user can go elsewhere.
await enter(request.folder);
nameField.disabled = false;
confirmButton.disabled = false;
nameField.focus();
nameField.select();
