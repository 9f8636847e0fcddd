import { ErrorEnum } from '#common/error.enum';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyEventDto, EventDetailsDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { ImportPortion } from '#common/records/events/import-portion';
import type { SuccessResult } from '#common/records/result';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { Check } from '../checks/check';
import { DesktopDeviceEntity } from '../entities/desktop/desktop-device.entity';
import type { EventClass } from '../entities/events/event-kinds';
import { PositionEntity } from '../entities/events/position.entity';
import { EventHelp } from '../help/event.help';
import { SelectEventQuery } from '../queries/event/select-event.query';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';
import { setField } from '../schema/row-class';
import { ArrivingImports } from './arriving-imports';

const onlyPortion: ImportPortion = { importId: '', index: 0, moreFollows: false };

/** Device events. The queries need no role: they leave out the items of which the user holds no share. */
export class EventDao {
  private static readonly arriving = new ArrivingImports();
  private static imports: Promise<unknown> = Promise.resolve();

  static async getByAnimal(kind: EventClass, request: EventRequestDto): Promise<AnyEventDto[]> {
    Check.request.animal(request);
    return SelectEventQuery.dtos(kind, request);
  }

  static async getByCollar(kind: EventClass, request: EventRequestDto): Promise<AnyEventDto[]> {
    Check.request.collar(request);
    return SelectEventQuery.dtos(kind, request);
  }

  /** Every event that the request selects, in portions. */
  static openByAnimal(kind: EventClass, request: EventRequestDto): AsyncGenerator<AnyEventDto[]> {
    Check.request.animal(request);
    return SelectEventQuery.portions(kind, request);
  }

  static openByCollar(kind: EventClass, request: EventRequestDto): AsyncGenerator<AnyEventDto[]> {
    Check.request.collar(request);
    return SelectEventQuery.portions(kind, request);
  }

  static async countByAnimal(kind: EventClass, request: EventRequestDto): Promise<number> {
    Check.request.animal(request);
    return SelectEventQuery.count(kind, request);
  }

  static async countByCollar(kind: EventClass, request: EventRequestDto): Promise<number> {
    Check.request.collar(request);
    return SelectEventQuery.count(kind, request);
  }

  /** The count and the newest event of every kind but positions. */
  static async getEventDetails(target: ItemTarget, id: number): Promise<EventDetailsDto> {
    const request = target === 'animal' ? { animalIds: [id] } : { deviceIds: [id] };
    const details: EventDetailsDto = {};
    for (const kind of EventHelp.all().filter((candidate) => candidate !== PositionEntity)) {
      const type = EventHelp.toType(kind);
      setField(details, `${type[0].toLowerCase()}${type.slice(1)}Count`, await SelectEventQuery.count(kind, request));
      const [newest] = await SelectEventQuery.dtos(kind, { ...request, lastX: 1 });
      if (newest) {
        setField(details, `last${type}`, newest);
      }
    }
    return details;
  }

  /** Completes when each import that has begun is stored, or has failed. */
  static importsSettled(): Promise<unknown> {
    return EventDao.imports;
  }

  /**
   * Stores the events of a file, all of them checked before the first is stored. When online, it then uploads those that
   * the cloud collects.
   */
  static fileImport(kind: EventClass, events: AnyEventDto[], portion = onlyPortion): Promise<SuccessResult> {
    const run = EventDao._fileImport(kind, events, portion);
    EventDao.imports = Promise.all([EventDao.imports, run]);
    return run;
  }

  @CatchUtil.success
  private static async _fileImport(
    kind: EventClass,
    events: AnyEventDto[],
    portion: ImportPortion,
  ): Promise<SuccessResult> {
    const arrived = EventDao.arriving.add(events, portion);
    if (!arrived) return { success: true };

    const { collarIds, portions } = arrived;
    await Check.role.owns('collar', collarIds, 'DATA_MANAGER');
    for (const part of portions) {
      if (kind === PositionEntity) await EventHelp.updateSatChannels(part);
      await InsertQuery.localEvents(part.map((event) => new kind(event, true)));
    }
    if (EventHelp.isUpload(kind) && !Lib.offline) await upload(kind, collarIds);
    return { success: true };
  }
}

/**
 * Tries every collar whose synchronisation is on, then raises the last failure. The events are stored by now, and those
 * that the cloud has not got wait for the next synchronisation.
 */
async function upload(kind: EventClass, collarIds: readonly number[]): Promise<void> {
  const switchedOff = await SelectQuery.id.byKey(DesktopDeviceEntity, ['id', collarIds], ['disableSync', true]);
  const failures: unknown[] = [];
  for (const collarId of collarIds.filter((id) => !switchedOff.includes(id))) {
    await Lib.provider.api.EventUpload.doSingle(EventHelp.toType(kind), collarId)
      .catch(CatchUtil.offline())
      .catch((failure: unknown) => failures.push(failure));
    if (Lib.offline) throw `${ErrorEnum.NOT_UPLOADED}: ${ErrorEnum.NEED_TO_BE_ONLINE}`;
  }
  if (failures.length > 0) throw `${ErrorEnum.NOT_UPLOADED}: ${CatchUtil.errorMessage(failures.at(-1))}`;
}
