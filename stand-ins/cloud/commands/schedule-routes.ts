/*
 * Keeps schedule templates in the shared state and converts schedule files into schedules. Reading
 * covers a user's own templates and those made visible to customers, whereas editing and deleting
 * go through ownTemplate, which admits just the owner. Conversion stores nothing: it hands the
 * text to readScheduleXml and returns the result.
 */
import { randomUUID } from 'node:crypto';
import { ScheduleType } from '#common/records/enumerations/schedule';
import type {
  ConvertedScheduleDto,
  NewScheduleTemplateDto,
  ScheduleTemplateDto,
} from '#common/records/schedules/schedule-template';
import { refuse } from '../refusal';
import type { Call, Route } from '../route';
import { readScheduleXml } from './schedule-xml';

function contentOf(call: Call): NewScheduleTemplateDto {
  const { templateName, schedule } = call.body<NewScheduleTemplateDto>();
  // Picks out just these two members, so an id or owner in the request body cannot reach the
  // stored template through add or edit.
  return templateName && schedule ? { templateName, schedule } : refuse(400, 'A template needs a name and a schedule.');
}

function ownTemplate({ state, account }: Call, id: string): ScheduleTemplateDto {
  const template = state.templates.find((stored) => stored.id === id) ?? refuse(404, `Template ${id} was not found.`);
  return template.userAccountId === account.user.id ? template : refuse(403, `Template ${id} is not yours.`);
}

function list({ state, account }: Call): ScheduleTemplateDto[] {
  return state.templates.filter(
    (template) => template.visibleForCustomers || template.userAccountId === account.user.id,
  );
}

function add(call: Call): ScheduleTemplateDto {
  const template = { ...contentOf(call), id: randomUUID(), userAccountId: call.account.user.id };
  call.state.templates.push(template);
  return template;
}

function edit(call: Call): ScheduleTemplateDto {
  // Ownership is checked before the content is read. The stored object is changed in place and
  // keeps its id and owner.
  return Object.assign(ownTemplate(call, call.body<ScheduleTemplateDto>().id), contentOf(call));
}

function remove(call: Call): void {
  // ownTemplate returns the stored object itself or refuses, so indexOf finds it by identity and
  // never gives -1, which would make splice remove the last template.
  call.state.templates.splice(call.state.templates.indexOf(ownTemplate(call, call.param('id'))), 1);
}

function convert(call: Call): ConvertedScheduleDto {
  const name = call.query('scheduleType');
  const type =
    Object.values(ScheduleType).find((value) => value === name) ?? refuse(400, `There is no schedule type '${name}'.`);
  // The body is a list of strings, joined with line breaks into the one text that the reader
  // expects.
  const xml = call.list<string>().join('\n');
  return { schedule: readScheduleXml(xml, type, call.flag('confirmDefaultSkipCountIsNotSupported')) };
}

export const scheduleRoutes: Route[] = [
  ['GET', '/web/schedule-templates', list],
  ['POST', '/web/schedule-templates', add],
  ['PUT', '/web/schedule-templates', edit],
  ['DELETE', '/web/schedule-templates/:id', remove],
  ['POST', '/device-storage/schedules/from-xml-string', convert],
];
