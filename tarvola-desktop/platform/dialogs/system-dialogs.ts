/*
 * Shows the desktop's own file dialog by running a helper program and reading the chosen paths
 * from its output. `showSystemDialog` takes the helper for the platform, and the helper turns the
 * request into arguments or environment variables. The exit code then decides: zero gives the
 * printed lines, while any other code or a rejected run gives undefined. So each helper has to end
 * a cancelled dialog with code 0 and empty output.
 */
import { join, sep } from 'node:path';
import type { CommandResult, Commands } from '../interfaces/system';
import type { DialogKind, DialogRequest } from './dialog-request';

/** Texts reach a helper as arguments or variables, never as part of its script. Each prints one path a line. */
type Helper = (commands: Commands, request: DialogRequest) => Promise<CommandResult>;

const windowsFileSettings =
  '$dialog.Title = $env:DIALOG_TITLE; $dialog.Filter = $env:DIALOG_FILTER; ' +
  '$dialog.InitialDirectory = $env:DIALOG_FOLDER; $dialog.FileName = $env:DIALOG_NAME';

const windowsDialogs: Record<DialogKind, { type: string; settings: string; result: string }> = {
  save: { type: 'SaveFileDialog', settings: windowsFileSettings, result: 'FileName' },
  files: {
    type: 'OpenFileDialog',
    settings: `${windowsFileSettings}; $dialog.Multiselect = $true`,
    result: 'FileNames',
  },
  folder: { type: 'FolderBrowserDialog', settings: '$dialog.Description = $env:DIALOG_TITLE', result: 'SelectedPath' },
};

const powerShell: Helper = (commands, { kind, title, filter, folder, name }) => {
  const { type, settings, result } = windowsDialogs[kind];
  // `Stop` turns any error into a failing exit code, which would otherwise look like a cancelled
  // dialog. The encoding keeps non-ASCII paths intact and `$false` leaves out the byte order mark.
  // The topmost owner keeps the dialog in front of other windows.
  const script = [
    "$ErrorActionPreference = 'Stop'",
    '[Console]::OutputEncoding = New-Object Text.UTF8Encoding $false',
    'Add-Type -AssemblyName System.Windows.Forms',
    `$dialog = New-Object Windows.Forms.${type}`,
    settings,
    '$owner = New-Object Windows.Forms.Form -Property @{ TopMost = $true }',
    `if ($dialog.ShowDialog($owner) -eq 'OK') { $dialog.${result} | ForEach-Object { [Console]::WriteLine($_) } }`,
  ].join('; ');
  // Windows Forms dialogs need the single-threaded apartment that `-STA` gives. A filter named
  // Images with png and jpg becomes `Images|*.png;*.jpg`.
  return commands.run('powershell.exe', ['-NoProfile', '-STA', '-Command', script], {
    environment: {
      DIALOG_TITLE: title,
      DIALOG_FILTER: filter ? `${filter.name}|${filter.extensions.map((extension) => `*.${extension}`).join(';')}` : '',
      DIALOG_FOLDER: folder,
      DIALOG_NAME: name,
    },
  });
};

const appleScript: Helper = (commands, { kind, title, filter, folder, name }) => {
  // AppleScript counts from 1, so these item numbers must follow the argument order of the `run`
  // call below: folder, title, name, then the extensions from item 4 on.
  const common = 'with prompt (item 2 of argv) default location (POSIX file (item 1 of argv))';
  const types = filter ? ' of type (items 4 thru -1 of argv)' : '';
  // Braces turn a single answer into a list of one, so that the loop in the script can treat all
  // three kinds alike; multiple selection answers a list already.
  const choice = {
    save: `{choose file name ${common} default name (item 3 of argv)}`,
    files: `choose file ${common}${types} with multiple selections allowed`,
    folder: `{choose folder ${common}}`,
  }[kind];
  // Cancelling raises error -128, which ends the script normally with empty output. Other errors
  // are not caught and make osascript fail.
  const script = `on run argv
    activate
    set output to ""
    try
      set chosen to ${choice}
    on error number -128
      return output
    end try
    repeat with entry in chosen
      set output to output & POSIX path of entry & linefeed
    end repeat
    return output
  end run`;
  // The folder comes first: an absolute path cannot be taken for an option, and options end with it.
  return commands.run('osascript', ['-e', script, folder, title, name, ...(filter?.extensions ?? [])]);
};

/**
 * Without a name the path ends in a separator, as in `/home/a/`, which makes zenity open that
 * folder instead of selecting it in its parent.
 */
const zenity: Helper = async (commands, { kind, title, filter, folder, name }) => {
  const result = await commands.run('zenity', [
    '--file-selection',
    `--title=${title}`,
    `--filename=${join(folder, name || sep)}`,
    ...{ save: ['--save', '--confirm-overwrite'], files: ['--multiple', '--separator=\n'], folder: ['--directory'] }[
      kind
    ],
    ...(filter
      ? [`--file-filter=${filter.name} | ${filter.extensions.map((extension) => `*.${extension}`).join(' ')}`]
      : []),
  ]);
  // Zenity exits with 1 on cancel, which `showSystemDialog` would take for a dialog that could not
  // be shown.
  const isCancelled = result.exitCode === 1;
  return isCancelled ? { ...result, exitCode: 0, stdout: '' } : result;
};

function systemHelper(): Helper | undefined {
  if (process.platform === 'win32') return powerShell;
  if (process.platform === 'darwin') return appleScript;
  return process.env['XDG_CURRENT_DESKTOP'] ? zenity : undefined;
}

/** Answers the chosen paths (none when cancelled), or nothing where the system's dialog cannot be shown. */
export async function showSystemDialog(commands: Commands, request: DialogRequest): Promise<string[] | undefined> {
  const result = await systemHelper()?.(commands, request).catch(() => undefined);
  // Output ends with a line break, so `a\nb\n` splits into a, b and an empty text that the filter
  // drops. Empty output gives an empty list.
  return result?.exitCode === 0 ? result.stdout.split(/\r?\n/).filter(Boolean) : undefined;
}
