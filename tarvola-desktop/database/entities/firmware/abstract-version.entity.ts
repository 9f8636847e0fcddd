import type { VersionDto } from '#common/records/catalogue/firmware';
import type { DeviceFeature } from '#common/records/enumerations/catalogue';
import { Column } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { present } from '../row-fields';

export abstract class AbstractVersionEntity {
  @Column('text') id!: string;
  @Column('integer') major!: number;
  @Column('integer') minor!: number;
  @Column('integer') release!: number;
  @Column('text') addedDeviceFeatures?: string;
  @Column('text') removedDeviceFeatures?: string;
  @Column('boolean') isDeleted?: boolean;

  static versionSyncColumns(): string[] {
    return ['major', 'minor', 'release', 'addedDeviceFeatures', 'removedDeviceFeatures', 'isDeleted'];
  }

  /** A record without version numbers is left for the database to refuse. */
  protected static versionColumnsOf({ id, version, addedDeviceFeatures, removedDeviceFeatures }: VersionDto) {
    return {
      id,
      major: version?.major,
      minor: version?.minor,
      release: version?.release,
      addedDeviceFeatures: toJson(addedDeviceFeatures),
      removedDeviceFeatures: toJson(removedDeviceFeatures),
      isDeleted: false,
    };
  }

  versionToDto(): VersionDto {
    return present({
      id: this.id,
      version: { major: this.major, minor: this.minor, release: this.release },
      addedDeviceFeatures: fromJson<DeviceFeature[]>(this.addedDeviceFeatures),
      removedDeviceFeatures: fromJson<DeviceFeature[]>(this.removedDeviceFeatures),
    });
  }
}
