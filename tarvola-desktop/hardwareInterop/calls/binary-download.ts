import { errorMessage } from '#desktop/support/failures/failure-text';
import type { CallToken, DriverResult } from '../contract/driver-result';
import type {
  DeviceTarget,
  DownloadPacket,
  DownloadProgress,
  DriverDataType,
  HardwareDevice,
  PacketPlan,
} from '../contract/records';
import { Assembly } from '../host/assembly';
import { getDriverHandle } from '../host/handles';
import { AccessCall, DeviceAccess } from './device-access';
import { JSONConvert } from './json-convert';
import { type ModuleOperation, Wrappers } from './wrappers';

export type PacketHandler = (progress: DownloadProgress<Uint8Array>) => void;

const ACKNOWLEDGEMENT_TIMEOUT = 2000;
const ACCEPTED = 0;
const TIMEOUT_PER_BYTE = 3;
const MAX_READS = 3;

async function sendCommand(device: HardwareDevice, packet: DownloadPacket): Promise<void> {
  const handle = getDriverHandle();
  const command = JSONConvert.byteArray(packet.command);
  if ((await handle.sendData(device, command)) !== command.length) throw 'Could not send command to device';
  const echo = await handle.readData(device, command.length + 1, ACKNOWLEDGEMENT_TIMEOUT);
  if (echo?.length !== command.length + 1 || echo.at(-1) !== ACCEPTED) throw 'ACK Error';
}

/** Only a whole packet will do: after a short one, every later sector would lie at the wrong place in the file. */
async function readPacket(device: HardwareDevice, { packetSize, pageNumber }: DownloadPacket): Promise<Uint8Array> {
  const pieces: Uint8Array[] = [];
  let missing = packetSize;
  let piece: Uint8Array | undefined;
  for (let read = 0; read < MAX_READS; read++) {
    piece = await getDriverHandle().readData(device, missing, TIMEOUT_PER_BYTE * packetSize);
    if (!piece?.length) continue;
    pieces.push(piece);
    missing -= piece.length;
    if (missing === 0) return pieces.length === 1 ? piece : Buffer.concat(pieces);
  }
  throw piece || pieces.length ? `Invalid packet at ${pageNumber}` : `Device not responding for packet ${pageNumber}`;
}

/** Fetches a motion recording. The module only plans the packets; the bytes go straight through the transport. */
export const binaryDownload = {
  /** `startBlock` counts the blocks of 32768 bytes that are stored already. A cancel takes effect between packets. */
  start(
    token: CallToken,
    device: DeviceTarget,
    type: DriverDataType,
    startBlock: number,
    onPacket: PacketHandler,
  ): DeviceAccess<undefined> {
    const { DataExports, DevicesExport } = Assembly.Exports;
    const tokenText = JSONConvert.serialize(token);
    const step = <Data>(operation: ModuleOperation, convert = JSONConvert.identity<Data>) =>
      Wrappers.createCall(device, () => operation(tokenText), convert, undefined, token);
    const planning = step<PacketPlan | undefined>((own) => DataExports.CalculateDownloadPackets(own, startBlock, type));
    const opening = step<{ data: string }>(DevicesExport.OpenCommunication);
    const closing = step(DevicesExport.CloseCommunication);
    let isCancelled = false;

    async function fetchPackets(
      plan: PacketPlan | undefined,
      opened: { data: string },
    ): Promise<DriverResult<undefined>> {
      const packets = plan?.packets ?? [];
      let current = plan?.resumeIndex ?? 0;
      try {
        const hardware = JSONConvert.identity<HardwareDevice>(opened.data);
        for (; current < packets.length; current++) {
          if (isCancelled) throw 'Download Canceled by user';
          await sendCommand(hardware, packets[current]);
          onPacket({ start: 0, current, end: packets.length - 1, data: await readPacket(hardware, packets[current]) });
        }
        return { failed: false, data: undefined };
      } catch (error) {
        const { pageNumber = 0, amount = 0 } = packets.at(current) ?? {};
        Assembly.Internals.ReportBinaryDownloadError(token.callID, type, pageNumber, amount);
        return { failed: true, error: { message: errorMessage(error) } };
      } finally {
        await closing.call();
      }
    }

    const access = new DeviceAccess<undefined>(async () => {
      const plan = await planning.call();
      if (plan.failed) return plan;
      const opened = await opening.call();
      return opened.failed ? opened : fetchPackets(plan.data, opened.data);
    });
    return AccessCall.Init(access, token.callID, () => (isCancelled = true));
  },
};
