/*
 * Plays one device: it takes a decoded request and gives the answer as pieces of bytes. A request
 * is either passed on to a device within a stick's reach or run here by a command handler. The
 * handlers work on one memory object, which is loaded or created when first needed and saved after
 * commands that may have changed it.
 */
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { DeviceContext } from '#desktop/hardwareInterop/contract/records';
import { classIdentifierOf, deviceTypeNamed } from '../demo/catalogue/device-types';
import { type Commands, type Reply, type Request, toFrame } from '../driver/protocol';
import { answerPieces, type Fault, strikingFault } from './faults';
import { bootloaderCommands } from './firmware/bootloader-commands';
import { dataCommands } from './firmware/data-commands';
import { firstMemory } from './firmware/first-memory';
import { CommandRefused, type Memory } from './firmware/memory';
import { settingCommands } from './firmware/setting-commands';
import { terminalCommands } from './firmware/terminal-commands';
import { type AirLink, type DevicePlan, linkOf } from './roster';

/**
 * Commands whose names begin like this are not followed by a save: `readRecords` is not, `erase`
 * is. A new command that changes the memory needs a name outside this pattern, or its change is
 * not written by `run`.
 */
const ONLY_READS = /^(identify|count|read|list|stream|writeFirmware)/;

interface Surroundings {
  historyDays: number;
  /** Where the memory lasts from one run to the next. */
  file?: string;
  reachableOver(link: AirLink): SimulatedDevice[];
}

/** One collar, terminal or stick. */
export class SimulatedDevice {
  readonly context: DeviceContext;
  readonly inRange: Set<AirLink>;
  /** With its magnet on, a collar sleeps on the radio, and enters its bootloader when asked to on the cable. */
  hasMagnet = true;
  /** Milliseconds before each answer. */
  delay = 0;
  faults: Fault[] = [];
  private isOnCable = false;
  private running?: { memory: Memory; basic: Partial<Commands>; all: Partial<Commands> };

  constructor(
    readonly plan: DevicePlan,
    private readonly surroundings: Surroundings,
  ) {
    const type = deviceTypeNamed(plan.type);
    this.context = {
      deviceID: plan.id,
      category: [classIdentifierOf(type), type.identifier],
      type: plan.type.replaceAll(' ', '_'),
    };
    this.inRange = new Set(plan.inRange);
  }

  get memory(): Memory {
    return this.boot().memory;
  }

  /**
   * Writing beside the file and then renaming keeps the old memory whole if the write is
   * interrupted. Without a file the memory ends with the process.
   */
  save(memory = this.memory): void {
    const { file } = this.surroundings;
    if (!file) return;
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(`${file}.new`, JSON.stringify(memory));
    renameSync(`${file}.new`, file);
  }

  async answer({ to, ...request }: Request, isOnCable = false): Promise<Uint8Array[]> {
    if (this.delay) await sleep(this.delay);
    // `to` has been taken off the request, so the addressee runs it as its own, and as one that
    // did not come by cable. Delays add up: 200 ms on the stick and 300 ms on the collar make 500
    // ms.
    if (to !== undefined) {
      const addressee = this.behind().find(({ plan }) => plan.id === to);
      return addressee?.answer(request) ?? [toFrame({ value: undefined, refusal: 'absent' })];
    }
    // Must be set before the command runs, since the condition given to the bootloader commands
    // reads it.
    this.isOnCable = isOnCable;
    return answerPieces(request, strikingFault(this.faults, request), () => this.run(request));
  }

  /**
   * Looked up for each request, so a change of range counts at once. A device that is no stick
   * reaches nobody, and whatever is addressed through it is refused as `absent`.
   */
  private behind(): SimulatedDevice[] {
    const link = linkOf(this.plan);
    return link ? this.surroundings.reachableOver(link) : [];
  }

  private run({ command, args }: Request): Reply {
    const { memory, basic, all } = this.boot();
    try {
      // The flag is read from the memory at each request, so the set of commands can change
      // without another boot.
      const handler = (memory.hasOnlyBootloader ? basic : all)[command];
      if (!handler) throw new CommandRefused('notSupported');
      const value: unknown = Reflect.apply(handler, undefined, args);
      if (!ONLY_READS.test(command)) this.save();
      return { value };
    } catch (error) {
      // A refusal is a regular reply of the device; other errors are passed on to the caller.
      if (error instanceof CommandRefused) return { value: undefined, refusal: error.refusal };
      throw error;
    }
  }

  /** A device that nobody talks to costs nothing. */
  private boot(): NonNullable<SimulatedDevice['running']> {
    if (this.running) return this.running;
    const memory = this.load();
    const { product } = this.plan;
    // False only on the cable with the magnet off. As a function it sees the state at the time of
    // the command, not at boot.
    const basic = bootloaderCommands(memory, this.context, () => this.hasMagnet || !this.isOnCable);
    const all = {
      ...basic,
      ...settingCommands(memory),
      ...dataCommands(memory),
      ...((product === 'Handheld_Terminal' || product === 'Release_Transmitter') && terminalCommands(memory)),
      ...(linkOf(this.plan) && { listInRange: () => this.behind().map(({ context }) => context) }),
    };
    return (this.running = { memory, basic, all });
  }

  private load(): Memory {
    const { file, historyDays } = this.surroundings;
    if (file && existsSync(file)) return JSON.parse(readFileSync(file, 'utf8'));
    const memory = firstMemory(this.plan, Date.now(), historyDays);
    // The memory is passed explicitly because `running` is not set yet: the default argument would
    // boot again, and so load again, without end.
    this.save(memory);
    return memory;
  }
}
