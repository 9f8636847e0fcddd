import { spawn, type ChildProcess } from 'node:child_process';
import type { PowerSave } from '../interfaces/system';

// 2147483649 is ES_CONTINUOUS together with ES_SYSTEM_REQUIRED.
const windowsScript = [
  `$import = '[DllImport("kernel32.dll")] public static extern uint SetThreadExecutionState(uint flags);'`,
  '$power = Add-Type -MemberDefinition $import -Name Power -PassThru',
  '$power::SetThreadExecutionState(2147483649)',
  '[Console]::In.ReadToEnd()',
].join('; ');

/** Each of these keeps the computer awake until its standard input closes, so none can outlive this process. */
function helperCommand(): [string, string[]] {
  switch (process.platform) {
    case 'win32':
      return ['powershell.exe', ['-NoProfile', '-NonInteractive', '-Command', windowsScript]];
    case 'darwin':
      return ['caffeinate', ['-i', 'cat']];
    default:
      return ['systemd-inhibit', ['--what=sleep:idle', '--who=Tarvola Desktop', '--why=Talking to a device', 'cat']];
  }
}

/** Device calls come in bursts; one helper serves a whole burst. */
const lingerMs = 5000;

export class HelperPowerSave implements PowerSave {
  private readonly blocks = new Set<symbol>();
  private helper?: ChildProcess;
  private lingering?: NodeJS.Timeout;

  block(): () => void {
    const block = Symbol();
    this.blocks.add(block);
    clearTimeout(this.lingering);
    // Where the helper is missing the computer may sleep, which is no reason to refuse the work.
    this.helper ??= spawn(...helperCommand(), { stdio: ['pipe', 'ignore', 'ignore'], windowsHide: true }).on(
      'error',
      () => undefined,
    );
    this.helper.unref();

    return () => {
      if (!this.blocks.delete(block) || this.blocks.size > 0) return;
      this.lingering = setTimeout(() => {
        this.helper?.stdin?.destroy();
        this.helper = undefined;
      }, lingerMs).unref();
    };
  }
}
