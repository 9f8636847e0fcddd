/*
 * Turns the map's selected ID into a title, a colour and a list of labelled fields. The ID comes
 * from `MapService` and the kind from a signal kept here, and `selectedDetails` is worked out
 * again when either changes.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { AnimalSpeciesService } from '#web/items/item/animal-species.service';
import { ItemService } from '#web/items/item/item.service';
import { MapService } from '#web/map/library/map.service';
import { Translator } from '#web/shared/format/translator';

export type MapItemKind = 'collar' | 'animal';

export interface MapDetailField {
  label: string;
  value: string;
  textHover?: string;
}

export interface MapItemDetails {
  id: number;
  title?: string;
  color?: string;
  fields: MapDetailField[];
}

/** Describes the item that is selected on the map. */
@Injectable({ providedIn: 'root' })
export class MapDetailsPanelService {
  private readonly mapService = inject(MapService);
  private readonly itemService = inject(ItemService);
  private readonly speciesService = inject(AnimalSpeciesService);

  /**
   * Must fit the selected ID, which is looked up among the items of this kind only.
   */
  readonly selectedItemType = signal<MapItemKind>('collar');

  readonly selectedDetails = computed(() => {
    const id = this.mapService.selectedMapItemId();
    // Compares with undefined, so an ID of 0 would still count as a selection.
    return id === undefined ? undefined : this.detailsOf(this.selectedItemType(), id);
  });

  private detailsOf(kind: MapItemKind, id: number): MapItemDetails | undefined {
    const item = this.itemService.idMap[kind]().get(id);
    // An ID that is not among the items of this kind gives no details, just as if nothing were
    // selected.
    if (!item) return undefined;
    const species = this.speciesService.speciesMap[kind]().get(id);
    // For an animal the collar comes from its deployment, and without one the field is dropped
    // below.
    const collarId = kind === 'collar' ? id : this.itemService.deployMap.animal().get(id);
    // Blank names would leave stray commas: " " and "North" give just "North".
    const groups = this.itemService.getGroupNames(kind, id).filter((name) => name.trim());
    // Fields without a value vanish, since `flatMap` adds nothing for an empty array. An item in
    // no group therefore has no "Groups" line.
    const fields = [
      { label: 'Collar', value: collarId?.toString() },
      { label: 'Species', value: species?.english || species?.latin },
      { label: 'Groups', value: groups.join(', ') },
      {
        label: 'Last Reception',
        value: Translator.formatDateDistance(item.lastReception),
        textHover: Translator.utcDate(item.lastReception),
      },
      { label: 'Status', value: this.statusOf(kind, id), textHover: 'Mortality Status of the recent position' },
      { label: 'Description', value: item.description },
    ].flatMap(({ value, ...field }) => (value ? { ...field, value } : []));
    return { id, title: item.name, color: item.colorRgbCode, fields };
  }

  /**
   * An animal is handed over whole, while for a collar only the status of its last position
   * counts.
   */
  private statusOf(kind: MapItemKind, id: number): string | undefined {
    const { animal, collar } = this.itemService.idMap;
    return kind === 'animal'
      ? Translator.animalMortalityStatus(animal().get(id))
      : Translator.mortalityStatusShort(collar().get(id)?.lastPositionMortalityStatus);
  }
}
