/*
 * Maps the names of cloud models to the enumerations of their fields, so that
 * `webApiModels.Share.RoleEnum` gives the shared `ShareRole`. The table only refers to the common
 * enumerations: models that name the same one hold the same object, and a member added there
 * appears in all of them. Sets of fields that recur are constants, either spread into a model that
 * adds its own or used whole as the model. `Schedule` is the exception: its enumeration is a local
 * object with other member names for the shared values, so a new schedule type has to be added
 * there too.
 */
import { ComProvider, ComType, DataPlan, NetworkStatus } from '#common/records/enumerations/airtime';
import {
  DeviceClassWithOwnIdPool,
  DeviceFeature,
  LowBatteryStatus,
  UserAccess,
} from '#common/records/enumerations/catalogue';
import { CommandState, DeviceCommandType, DeviceResponse } from '#common/records/enumerations/command';
import {
  ActivityChannel,
  ActivityModeCode,
  DataUploadSource,
  ExtendedMessageType,
  FixType,
  LastReceptionDataEventType,
  LightCondition,
  LogType,
  MortalityEventStatus,
  MortalityStatus,
  OriginCode,
} from '#common/records/enumerations/event';
import {
  AgeClass,
  AnimalSex,
  DataForwardingRuleType,
  DeploymentEndType,
  DropOffKind,
  ForwardingStatus,
  NotificationAddressType,
  ReleaseTimeMode,
  ShareRole,
} from '#common/records/enumerations/item';
import {
  BalanceStatus,
  Currency,
  InvoiceStatus,
  PaymentAccountRole,
  PrePostStatus,
  PreferredPaymentMethod,
} from '#common/records/enumerations/payment';
import {
  Antenna,
  BatchDropOffType,
  BeltEdge,
  BeltShape,
  BeltThickness,
  DataFileType,
  ElasticBeltType,
  GrowingBeltType,
  ManufacturingStatus,
  ShippingOption,
} from '#common/records/enumerations/production';
import {
  CameraScheduleRuleMainTrigger,
  CameraScheduleRuleType,
  ScheduleType,
} from '#common/records/enumerations/schedule';

/** The shared schedule types, under the member names of the cloud's model. */
const scheduleTypes = {
  Gps: ScheduleType.GPS,
  Vhf: ScheduleType.VHF,
  Communication: ScheduleType.COMMUNICATION,
  Proximity: ScheduleType.PROXIMITY,
  ExternalSensorReceiver: ScheduleType.EXTERNAL_SENSOR_RECEIVER,
  VirtualFence: ScheduleType.VIRTUAL_FENCE,
  Camera: ScheduleType.CAMERA,
  HighActivityGps: ScheduleType.HIGH_ACTIVITY_GPS,
  DuvrinGps: ScheduleType.DUVRIN_GPS,
} as const;

/**
 * The fields common to single event records, hence the singular names. Ten models build on it:
 * four, such as `GPSPosition`, spread it and add fields, and six, such as `Proximity`, are this
 * very object. A key added here therefore appears in all ten; a key meant for one of the six needs
 * a spread in that model first.
 */
const eventRecord = {
  OriginCodeEnum: OriginCode,
  DataUploadSourceEnum: DataUploadSource,
  ExtendedMessageTypeEnum: ExtendedMessageType,
};
/**
 * The request side of `eventRecord`. The keys are plural, so `OriginCodesEnum` on a request and
 * `OriginCodeEnum` on a record give the same `OriginCode`, and a value read from a record can be
 * compared with one in a request. There is no counterpart to `DataUploadSourceEnum`. Requests with
 * further criteria, such as `PositionRequest`, spread this and add them.
 */
const eventRequest = { OriginCodesEnum: OriginCode, ExtendedMessageTypesEnum: ExtendedMessageType };
/**
 * Used whole by both `CollarExternalRequest` and `LongRangeDeviceExternalRequest`, so the two
 * cannot differ until one of them spreads it. `DeviceExternalRequest` has just the manufacturing
 * status filter and spells it out itself, so a change to that key has to be made there as well.
 */
const longRangeFilters = {
  DeviceManufacturingStatusFilterEnum: ManufacturingStatus,
  ComTypeFilterEnum: ComType,
  NetworkStatusFilterEnum: NetworkStatus,
  DataPlanFilterEnum: DataPlan,
};
/**
 * Two keys lead to `NetworkStatus`: the state that a device has and the one that has been
 * requested for it. Both take the same values, so only the field name tells them apart.
 * `TrapExtended` is this object as it stands, while `CollarExtended` spreads it and adds its
 * mortality and forwarding fields.
 */
const longRangeDevice = {
  RoleEnum: ShareRole,
  ComTypeEnum: ComType,
  LastReceptionDataEventTypeEnum: LastReceptionDataEventType,
  NetworkStatusEnum: NetworkStatus,
  DataPlanEnum: DataPlan,
  AirtimeNetworkStatusChangeRequestedEnum: NetworkStatus,
};
/**
 * The key starts with `Device`, unlike the plain `ManufacturingStatusEnum` of `Batch` and
 * `BatchDevice`. Spreading this into those two would add a second key and leave the existing one
 * in place. Five of the admin models consist of nothing else.
 */
const manufactured = { DeviceManufacturingStatusEnum: ManufacturingStatus };
/**
 * Holds the requested network status but not the current one: `Trap` has no `NetworkStatusEnum`,
 * whereas `TrapExtended` gets it from `longRangeDevice`. It shares no key with `manufactured`, so
 * the order in which `CollarAdmin` and `LongRangeDeviceAdmin` spread the two has no effect on the
 * values.
 */
const airtime = { ComTypeEnum: ComType, AirtimeNetworkStatusChangeRequestedEnum: NetworkStatus };
/**
 * Added and removed features are both `DeviceFeature`, so the two lists of a version can be
 * compared value by value. `AdminFirmwareVersion` and `FirmwareVersion` are this same object.
 */
const firmwareVersion = { AddedDeviceFeaturesEnum: DeviceFeature, RemovedDeviceFeaturesEnum: DeviceFeature };

/**
 * The enumerations of each cloud model, named after the fields that they type. Nothing is checked against them:
 * a value that a later cloud version adds passes through as it is.
 */
export const webApiModels = {
  Activity: { ...eventRecord, ActivityModeCodeEnum: ActivityModeCode },
  ActivityChannelOrientationConfiguration: { XEnum: ActivityChannel, YEnum: ActivityChannel, ZEnum: ActivityChannel },
  ActivityRequest: { ...eventRequest, ModeCodesEnum: ActivityModeCode },
  AdminFirmwareVersion: firmwareVersion,
  AirtimeDevice: {
    ComTypeEnum: ComType,
    NetworkStatusEnum: NetworkStatus,
    DataPlanEnum: DataPlan,
    AirtimeNetworkStatusChangeRequestedEnum: NetworkStatus,
  },
  AirtimeDeviceCalculationSimple: { CurrencyEnum: Currency },
  Animal: { RoleEnum: ShareRole, AnimalSexEnum: AnimalSex },
  AnimalDashboard: {
    AnimalSexEnum: AnimalSex,
    LastPosMortStatusEnum: MortalityStatus,
    NetworkStatusEnum: NetworkStatus,
  },
  AnimalExtended: {
    RoleEnum: ShareRole,
    AnimalSexEnum: AnimalSex,
    LastReceptionDataEventTypeEnum: LastReceptionDataEventType,
    NetworkStatusEnum: NetworkStatus,
  },
  Batch: {
    ComTypeEnum: ComType,
    ManufacturingStatusEnum: ManufacturingStatus,
    DropOffTypeEnum: BatchDropOffType,
    DataPlanEnum: DataPlan,
  },
  BatchDevice: {
    AirtimeNetworkStatusChangeRequestedEnum: NetworkStatus,
    ManufacturingStatusEnum: ManufacturingStatus,
    ComTypeEnum: ComType,
  },
  Belt: {
    ThicknessEnum: BeltThickness,
    EdgeEnum: BeltEdge,
    ShapeEnum: BeltShape,
    ElasticBeltTypeEnum: ElasticBeltType,
    GrowingBeltTypeEnum: GrowingBeltType,
  },
  Build: { AntennaEnum: Antenna },
  CameraAdmin: manufactured,
  CameraBuild: { AntennaEnum: Antenna },
  CameraScheduleRule: {
    CameraScheduleRuleTypeEnum: CameraScheduleRuleType,
    CameraScheduleRuleMainTriggerEnum: CameraScheduleRuleMainTrigger,
  },
  Collar: { ...airtime, LowBatteryStatusEnum: LowBatteryStatus },
  CollarAdmin: { ...manufactured, ...airtime, LowBatteryStatusEnum: LowBatteryStatus },
  CollarBuild: { AntennaEnum: Antenna },
  CollarDashboard: { LastPosMortStatusEnum: MortalityStatus, ComTypeEnum: ComType, NetworkStatusEnum: NetworkStatus },
  CollarExtended: {
    ...longRangeDevice,
    LastPositionMortalityStatusEnum: MortalityStatus,
    MovebankForwardingStatusEnum: ForwardingStatus,
    EsriForwardingStatusEnum: ForwardingStatus,
  },
  CollarExternalRequest: longRangeFilters,
  CollarLog: { ...eventRecord, LogTypeEnum: LogType },
  ComProviderTimespan: { DataEnum: ComProvider },
  CustomerCommand: {
    DeviceClassWithOwnIdPoolEnum: DeviceClassWithOwnIdPool,
    OriginCodeEnum: OriginCode,
    DeviceResponsesEnum: DeviceResponse,
    CommandStateEnum: CommandState,
  },
  CustomerNewRemoteCommand: { DeviceClassWithOwnIdPoolEnum: DeviceClassWithOwnIdPool },
  DataForwardingRule: { DataForwardingRuleTypeEnum: DataForwardingRuleType },
  DataPlanTimespan: { DataEnum: DataPlan },
  DataRequest: eventRequest,
  Deployment: { AgeEnum: AgeClass, EndTypeEnum: DeploymentEndType },
  Device: { RoleEnum: ShareRole },
  DeviceAdmin: manufactured,
  DeviceCommand: { DeviceCommandTypeEnum: DeviceCommandType },
  DeviceExternalRequest: { DeviceManufacturingStatusFilterEnum: ManufacturingStatus },
  DeviceIdWithFeatureList: { FeaturesEnum: DeviceFeature },
  DeviceMetaInformation: {
    LastReceptionEventTypeEnum: LastReceptionDataEventType,
    LastPositionMortalityStatusEnum: MortalityStatus,
  },
  DeviceTypeParameterConfigWithAvailableList: { UserAccessEnum: UserAccess },
  DropOffAdmin: manufactured,
  DropOffExtended: { RoleEnum: ShareRole, TypeEnum: DropOffKind, ReleaseTimeModeEnum: ReleaseTimeMode },
  ExternalSensorAdmin: manufactured,
  FirmwareVersion: firmwareVersion,
  GPSPosition: {
    ...eventRecord,
    FixTypeEnum: FixType,
    MortalityStatusEnum: MortalityStatus,
    LightConditionEnum: LightCondition,
  },
  Group: { RoleEnum: ShareRole },
  Invoice: { CurrencyEnum: Currency },
  InvoiceSimple: { CurrencyEnum: Currency },
  InvoiceSuggestion: { CurrencyEnum: Currency, CurrentlyActiveComTypesEnum: ComType },
  KX9SensorAdmin: manufactured,
  LongRangeDeviceAdmin: { ...manufactured, ...airtime },
  LongRangeDeviceExternalRequest: longRangeFilters,
  Mortality: { ...eventRecord, StatusEnum: MortalityEventStatus },
  MortalityImplant: eventRecord,
  MortalityRequest: { ...eventRequest, StatusSearchEnum: MortalityEventStatus },
  NetworkStatusTimespan: { DataEnum: NetworkStatus },
  NotificationAddress: { TypeEnum: NotificationAddressType },
  NotificationRule: { NotificationAddressTypeEnum: NotificationAddressType },
  PaymentAccountExtended: { CurrencyEnum: Currency, PreferredPaymentMethodEnum: PreferredPaymentMethod },
  PaymentAccountExtendedRequest: {
    InvoiceStatusEnum: InvoiceStatus,
    BalanceStatusEnum: BalanceStatus,
    PrePostStatusEnum: PrePostStatus,
  },
  PaymentAccountSimple: { CurrencyEnum: Currency, PreferredPaymentMethodEnum: PreferredPaymentMethod },
  PositionRequest: { ...eventRequest, FixTypeSearchEnum: FixType, MortalityStatusCodesEnum: MortalityStatus },
  Proximity: eventRecord,
  RegisterCollar: { RoleEnum: ShareRole },
  RegisterTrap: { RoleEnum: ShareRole },
  RequestedShare: { RequestedRoleEnum: ShareRole },
  RequiredProductionDataFileTypes: { DataFileTypesEnum: DataFileType },
  Schedule: { ScheduleTypeEnum: scheduleTypes },
  Separation: eventRecord,
  Share: { RoleEnum: ShareRole },
  Shipment: { ShippingOptionEnum: ShippingOption },
  TimespanComProvider: { DataEnum: ComProvider },
  TimespanDataPlan: { DataEnum: DataPlan },
  TimespanNetworkStatus: { DataEnum: NetworkStatus },
  TransactionSimple: { CurrencyEnum: Currency, BaseCurrencyEnum: Currency },
  Trap: airtime,
  TrapEvent: eventRecord,
  TrapEventRequest: eventRequest,
  TrapExtended: longRangeDevice,
  UserPaymentAccountRoleExtended: { RoleEnum: PaymentAccountRole },
  UserPaymentAccountRoleSimple: { RoleEnum: PaymentAccountRole },
  VaginalImplant: eventRecord,
  VirtualFence: eventRecord,
  VirtualFenceRequest: eventRequest,
} as const;
