import { randomBytes } from 'node:crypto';
import type { ApiKeyDto } from '#common/records/account/api-key';
import type { EsriProjectDto, MovebankAccountDto } from '#common/records/account/forwarding';
import type { EsriAccessTokenDto, EsriSessionDto } from '#common/records/account/map-identity';
import type { NotificationAddressDto, NotificationRuleDto } from '#common/records/account/notification';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { StoredFilterDto } from '#common/records/account/stored-filter';
import type { UserDto, UserSelectionDto } from '#common/records/account/user';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { RequestedShareDto } from '#common/records/items/share';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';

export interface Account {
  user: UserDto & { id: number };
  passwordHash: string;
  preferences: UserPreferencesDto;
  selection: UserSelectionDto;
  filters: StoredFilterDto[];
  apiKeys: ApiKeyDto[];
  addresses: NotificationAddressDto[];
  movebank: MovebankAccountDto;
  esriProject?: EsriProjectDto;
  esriSession?: EsriAccessTokenDto & Pick<EsriSessionDto, 'username' | 'baseTileAccess'>;
}

/** Notes and colour belong to the user, not to the item. */
export interface StoredShare {
  email: string;
  role: ShareRole;
  label?: string;
  colorRgbCode?: string;
}

export interface StoredItem {
  /** What all users see alike. Roles, deployments and last data are added when the item is answered. */
  record: AnyItemDto;
  shares: StoredShare[];
  requests: RequestedShareDto[];
}

export interface StoredCommand {
  record: CustomerCommandDto;
  /** Set while the command moves on by itself. */
  queuedAt?: number;
}

/** Something that was sent to the maker, or that the cloud would have sent by e-mail. */
export interface Letter {
  kind: 'issue' | 'jsonLog' | 'passwordReset' | 'activationLink';
  email: string;
  content?: unknown;
}

export interface TokenSettings {
  secret: string;
  /** A token is good only while the generation that it was issued in lasts. */
  generation: { access: number; refresh: number };
  lifetimeSeconds: { access: number; refresh: number };
}

/** All that the cloud knows, but for the events. */
export interface CloudState {
  lastId: number;
  parameterListVersion: number;
  /** The codes that the ArcGIS portal has given out and that have not been exchanged yet. */
  esriGrants?: { code: string; username: string; redirectUri: string }[];
  tokens: TokenSettings;
  accounts: Account[];
  items: Record<ItemTarget, Record<number, StoredItem>>;
  deployments: DeploymentDto[];
  commands: StoredCommand[];
  templates: ScheduleTemplateDto[];
  notificationRules: NotificationRuleDto[];
  letters: Letter[];
  /** The walk whose motion files are shared. `start` is milliseconds since 1970. */
  recordedWalk?: { collarId: number; start: number };
}

export function emptyState(): CloudState {
  return {
    lastId: 1000,
    parameterListVersion: 1,
    tokens: {
      secret: randomBytes(32).toString('hex'),
      generation: { access: 0, refresh: 0 },
      lifetimeSeconds: { access: 900, refresh: 36_000 },
    },
    accounts: [],
    items: {
      animal: {},
      collar: {},
      trap: {},
      dropOff: {},
      externalSensor: {},
      camera: {},
      configurationDevice: {},
      dataLogger: {},
      kx9Sensor: {},
      animalGroup: {},
      collarGroup: {},
      trapGroup: {},
    },
    deployments: [],
    commands: [],
    templates: [],
    notificationRules: [],
    letters: [],
  };
}
