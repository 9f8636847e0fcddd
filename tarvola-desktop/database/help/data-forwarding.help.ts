import type { EsriProjectDto, MovebankAccountDto } from '#common/records/account/forwarding';
import type { ForwardingStatus } from '#common/records/enumerations/item';

/** Whether the cloud forwards one collar's data. Without an account or a project it cannot. */
export class DataForwardingHelp {
  static movebankStatus(collarId: number, account?: MovebankAccountDto): ForwardingStatus {
    if (!account?.movebankUsername) {
      return 'NOT_AVAILABLE';
    }
    return account.deviceList?.find(({ idDevice }) => idDevice === collarId)?.forwardData ? 'ON' : 'OFF';
  }

  static esriStatus(collarId: number, project?: EsriProjectDto): ForwardingStatus {
    if (!project?.url) {
      return 'NOT_AVAILABLE';
    }
    return project.deviceIds?.includes(collarId) ? 'ON' : 'OFF';
  }
}
