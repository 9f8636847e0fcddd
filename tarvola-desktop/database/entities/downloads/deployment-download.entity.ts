import { Column, Table } from '../../schema/decorators';

/** The stored form of a deployment's span: milliseconds since 1970, without an end while it lasts. */
export interface DeploymentWindow {
  collarId: number;
  startDate: number;
  endDate?: number | null;
}

/** How far the download has got for a collar that the user sees only through a deployed animal. */
@Table('deployment_download_entity')
export class DeploymentDownloadEntity {
  @Column('text') composite: string;
  /** The collar. */
  @Column('integer') id: number;
  @Column('integer') startDate: number;
  @Column('integer') endDate?: number;
  @Column('integer') gtId: number;

  constructor({ collarId, startDate, endDate }: DeploymentWindow, gtId = 0) {
    this.composite = `${collarId}${startDate}${endDate ?? ''}`;
    this.id = collarId;
    this.startDate = startDate;
    this.endDate = endDate ?? undefined;
    this.gtId = gtId;
  }

  static fromDeployment(deployment: DeploymentWindow, gtId?: number): DeploymentDownloadEntity {
    return new DeploymentDownloadEntity(deployment, gtId);
  }

  static syncColumns() {
    return ['gtId'];
  }

  covers({ startDate, endDate }: DeploymentWindow): boolean {
    return this.startDate <= startDate && (this.endDate ?? Infinity) >= (endDate ?? Infinity);
  }
}
