export interface SecureStorage {
  /** False where the system has no keychain; the other two operations fail then. */
  isAvailable(): Promise<boolean>;
  encrypt(text: string): Promise<Buffer>;
  /** Fails for bytes that were changed or made under another key. */
  decrypt(bytes: Uint8Array): Promise<string>;
}

export interface PowerSave {
  /** Keeps the computer awake until the answered function is called. Blocks may overlap. */
  block(): () => void;
}

export interface CommandResult {
  exitCode: number;
  stdout: string;
  stderr: string;
}

export interface CommandOptions {
  /** Added to this process's environment. */
  environment?: Record<string, string>;
  timeoutMs?: number;
}

export interface Commands {
  /** Runs a program without a shell. Fails only when it cannot be started, is killed or runs out of time. */
  run(program: string, args: string[], options?: CommandOptions): Promise<CommandResult>;
}
