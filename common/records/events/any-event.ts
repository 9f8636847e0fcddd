import type { EventType } from '../enumerations/event';
import type {
  ActivityDto,
  CollarLogDto,
  MortalityDto,
  MortalityImplantDto,
  ProximityDto,
  SeparationDto,
  TrapEventDto,
  VaginalImplantDto,
  VirtualFenceEventDto,
} from './event';
import type { PositionDto } from './position';

export interface EventDtoByType {
  Mortality: MortalityDto;
  MortalityImplant: MortalityImplantDto;
  Proximity: ProximityDto;
  Separation: SeparationDto;
  Trap: TrapEventDto;
  VaginalImplant: VaginalImplantDto;
  VirtualFence: VirtualFenceEventDto;
  Position: PositionDto;
  Activity: ActivityDto;
  CollarLog: CollarLogDto;
}

/** An event whose type travels beside it. It can be passed wherever one type is expected, and the other way round. */
export interface AnyEventDto
  extends
    ActivityDto,
    CollarLogDto,
    MortalityDto,
    MortalityImplantDto,
    PositionDto,
    ProximityDto,
    SeparationDto,
    TrapEventDto,
    VaginalImplantDto,
    VirtualFenceEventDto {}

export type SummarisedEventType = Exclude<EventType, 'Position'>;

/** For each event type but positions, its count (`mortalityCount`) and its newest event (`lastMortality`). */
export type EventDetailsDto = { [Type in SummarisedEventType as `${Uncapitalize<Type>}Count`]?: number } & {
  [Type in SummarisedEventType as `last${Type}`]?: EventDtoByType[Type];
};
