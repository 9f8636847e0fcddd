/*
 * Offers the cloud's remote command operations as observables. Each method hands RoadService two
 * functions for the same request, one for the bridge and one for the web API, and returns what the
 * road delivers. Passing functions means that neither request is made here. The service keeps no
 * state of its own, so a change to an operation has to be made in both functions.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type {
  CommandRequestDto,
  CustomerCommandDto,
  CustomerNewRemoteCommandDto,
  RemoteDeviceCommandsDto,
  RemoteParameterDto,
  RemoteSchedulesDto,
} from '#common/records/schedules/command';
import { RoadService } from '#web/core/bridge/road.service';
import * as webApi from '#web/rest/web/web-api';

/**
 * Pool and device ids are mandatory here, though the request type may leave them out; only the
 * state filter stays optional.
 */
export type CommandSelection = Required<Pick<CommandRequestDto, 'deviceClassWithOwnIdPool' | 'deviceIds'>> &
  Pick<CommandRequestDto, 'commandStateFilter'>;

/**
 * Extends the selection, so one query object can serve both the page and its count.
 */
export type CommandPageQuery = CommandSelection &
  Required<Pick<CommandRequestDto, 'page' | 'count' | 'orderBy' | 'orderDirection'>>;

/** What collars may be told, and their remote commands, over whichever road there is. Subscribe to every result. */
@Injectable({ providedIn: 'root' })
export class RemoteCommandRestService {
  private readonly road = inject(RoadService);
  /**
   * Only the collar part of the items API is kept, so the ids passed to the three lookups below
   * must be collar ids.
   */
  private readonly collars = inject(webApi.Items).collar;
  private readonly commands = inject(webApi.Commands);

  getRemoteSchedules(collarIds: number[]): Observable<RemoteSchedulesDto> {
    return this.road.call(
      (bridge) => bridge.command.getRemoteSchedules(collarIds),
      () => this.collars.getRemoteSchedulesByDeviceIds(collarIds),
    );
  }

  getRemoteParameters(collarIds: number[]): Observable<RemoteParameterDto[]> {
    return this.road.call(
      (bridge) => bridge.command.getRemoteParameter(collarIds),
      () => this.collars.getRemoteParametersByDeviceIds(collarIds),
    );
  }

  getRemoteCommands(collarIds: number[]): Observable<RemoteDeviceCommandsDto> {
    return this.road.call(
      (bridge) => bridge.command.getRemote(collarIds),
      () => this.collars.getRemoteDeviceCommandsByDeviceIds(collarIds),
    );
  }

  getCommands(query: CommandPageQuery): Observable<CustomerCommandDto[]> {
    // The bridge takes the query whole, but the web API takes its fields by position, so their
    // order in the call below matters. The state filter comes last and is undefined when the query
    // has none.
    const { page, count, orderBy, orderDirection, deviceClassWithOwnIdPool: pool, deviceIds } = query;
    return this.road.call(
      (bridge) => bridge.command.get(query),
      () => this.commands.getCommands(page, count, orderBy, orderDirection, pool, deviceIds, query.commandStateFilter),
    );
  }

  /**
   * Counts for the same pool, devices and filter as the list, without the paging fields.
   */
  getCommandsCount(query: CommandSelection): Observable<number> {
    return this.road.call(
      (bridge) => bridge.command.count(query),
      () => this.commands.getCommandsCount(query.deviceClassWithOwnIdPool, query.deviceIds, query.commandStateFilter),
    );
  }

  /**
   * A command names a single device, so a selection of three collars takes three calls.
   */
  addRemoteCommand(command: CustomerNewRemoteCommandDto): Observable<CustomerCommandDto> {
    return this.road.call(
      (bridge) => bridge.command.addRemoteCommand(command),
      () => this.commands.addRemoteCommand(command),
    );
  }

  /**
   * Takes the id of the command, not that of a collar.
   */
  cancelRemoteCommand(idCommand: number): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.command.cancelRemoteCommand(idCommand),
      () => this.commands.cancelRemoteCommand(idCommand),
    );
  }

  /** Fails when the command is not acceptable. */
  validateRemoteCommand(command: CustomerNewRemoteCommandDto): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.command.validateRemoteCommand(command),
      () => this.commands.validateRemoteCommand(command),
    );
  }
}
