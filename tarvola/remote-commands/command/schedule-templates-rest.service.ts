/*
 * Passes template operations to RoadService, each as a pair of functions for the bridge and for
 * the direct API. It keeps no list and no filter; a caller that shows templates has to hold them
 * itself.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type {
  ConvertedScheduleDto,
  NewScheduleTemplateDto,
  ScheduleTemplateDto,
} from '#common/records/schedules/schedule-template';
import { RoadService } from '#web/core/bridge/road.service';
import * as dsApi from '#web/rest/device-storage/ds-api';
import * as webApi from '#web/rest/web/web-api';

/** The cloud's schedule templates, over whichever road there is. */
@Injectable({ providedIn: 'root' })
export class ScheduleTemplatesRestService {
  private readonly road = inject(RoadService);
  private readonly templates = inject(webApi.ScheduleTemplates);
  /**
   * Conversion of schedule files belongs to another API than the stored templates, so the direct
   * road needs both clients.
   */
  private readonly schedules = inject(dsApi.Schedules);

  /**
   * Takes no filter, so narrowing by type, name or user is left to the caller.
   */
  getScheduleTemplates(): Observable<ScheduleTemplateDto[]> {
    return this.road.call(
      (bridge) => bridge.command.getScheduleTemplates(),
      () => this.templates.getScheduleTemplates(),
    );
  }

  addScheduleTemplate(template: NewScheduleTemplateDto): Observable<ScheduleTemplateDto> {
    return this.road.call(
      (bridge) => bridge.command.addScheduleTemplate(template),
      () => this.templates.addScheduleTemplate(template),
    );
  }

  editScheduleTemplate(template: ScheduleTemplateDto): Observable<ScheduleTemplateDto> {
    return this.road.call(
      (bridge) => bridge.command.editScheduleTemplate(template),
      () => this.templates.editScheduleTemplate(template),
    );
  }

  /**
   * Add and edit answer with the one template, and this with nothing typed. Whoever needs the
   * resulting list must load it again.
   */
  deleteScheduleTemplate(id: string): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.command.deleteScheduleTemplate(id),
      () => this.templates.deleteScheduleTemplate(id),
    );
  }

  /**
   * Only converts: the result is returned and not added to the templates here. The confirmation
   * flag is passed on unchanged on both roads.
   */
  fromXmlString(type: ScheduleType, lines: string[], isConfirmed: boolean): Observable<ConvertedScheduleDto> {
    return this.road.call(
      (bridge) => bridge.command.scheduleFromXmlString(type, lines, isConfirmed),
      () => this.schedules.fromXmlString(type, lines, isConfirmed),
    );
  }
}
