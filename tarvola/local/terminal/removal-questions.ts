/*
 * Words the title and message that ask for confirmation before collars or drop-offs are taken off
 * a terminal. For collars the text depends on how many there are and on what the terminal still
 * stores for them, since that is lost with the removal. Drop-offs differ only by number.
 */
import type { TerminalEntry } from '#common/records/devices/terminal';
import { hasAnyData, hasCommand } from './terminal-entries';

/**
 * For a single entry this gives the bare id, so the same call serves both wordings.
 */
const idsOf = (entries: readonly TerminalEntry[]) => entries.map(({ deviceId }) => deviceId).join(', ');

function oneCollarMessage(id: string, withData: boolean, withCommand: boolean): string {
  // Stored data decides the wording first, as its loss weighs more; a command is then only an
  // addition to that sentence.
  if (withData) {
    const addition = withCommand ? ' and its stored terminal command' : '';
    return `Collar ${id} still has data stored on the terminal. Removing it will permanently delete this data${addition}, and all data on the collar will have to be redownloaded on the next connection. Do you want to continue?`;
  }
  return withCommand
    ? `Collar ${id} still has a command stored on the terminal. Removing it will also delete this stored command. Do you want to continue?`
    : `Are you sure you want to remove collar ${id} from the terminal?`;
}

/**
 * The flags describe the selection as a whole, so the text says "one or more" and "any" and does
 * not tell which collar has what.
 */
function severalCollarsMessage(ids: string, withData: boolean, withCommand: boolean): string {
  if (withData) {
    const addition = withCommand ? ' and any stored terminal commands' : '';
    return `One or more selected collars (${ids}) still have data stored on the terminal. Removing them will permanently delete this data${addition}, and all data on those collars will have to be redownloaded on the next connection. Do you want to continue?`;
  }
  return withCommand
    ? `Selected collars (${ids}) will be removed from the terminal, and any commands stored for them on the terminal will be deleted. Do you want to continue?`
    : `Are you sure you want to remove the selected collars (${ids}) from the terminal?`;
}

export function collarRemovalQuestion(entries: readonly TerminalEntry[]) {
  const isOne = entries.length === 1;
  // Both functions take the same parameters, which lets one call below serve either.
  const message = isOne ? oneCollarMessage : severalCollarsMessage;
  // If collar 11 holds data and collar 12 a command, both flags are true and the message warns of
  // both losses for "11, 12".
  return {
    title: isOne ? 'Remove Collar from Terminal' : 'Remove Collars from Terminal',
    message: message(idsOf(entries), entries.some(hasAnyData), entries.some(hasCommand)),
  };
}

/**
 * Any number other than one, zero included, takes the plural wording.
 */
export function dropOffRemovalQuestion(entries: readonly TerminalEntry[]) {
  return entries.length === 1
    ? {
        title: 'Remove Drop Off from Terminal',
        message: `Are you sure you want to remove Drop Off ${idsOf(entries)} from the terminal?`,
      }
    : {
        title: 'Remove Drop Offs from Terminal',
        message: `Are you sure you want to remove the selected Drop Offs (${idsOf(entries)}) from the terminal?`,
      };
}
