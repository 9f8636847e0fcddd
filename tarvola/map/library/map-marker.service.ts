/*
 * Turns a position into popup HTML and supplies Leaflet icons sized for the zoom of the map last
 * given to `initialize`. Popup values are escaped before an optional customizer gets the finished
 * HTML. Light-condition icons are kept and shared between calls, while species icons are built
 * anew for each call.
 */
import { inject, Injectable } from '@angular/core';
import * as L from 'leaflet';
import type { PositionDto } from '#common/records/events/position';
import { TimeService } from '#web/shared/dates/time.service';
import { escapeHtml } from '#web/shared/format/escape-html';
import { Translator } from '#web/shared/format/translator';
import { lightConditionIconPaths, type ShownLightCondition, speciesIconAddress } from './icons/icon-images';
import { iconSizesAt, type MarkerIconSizes } from './icons/icon-sizes';
import { nearestLongitude } from './items/date-line';

/** Gets the position and its popup, in which every value is escaped, and answers the HTML to show. */
export type PopupCustomizer = (position: PositionDto, html: string) => string;

/**
 * Zero is a real coordinate and gives 0.00000°; only null and undefined give an empty text.
 */
const degrees = (value: number | undefined) => (value == null ? '' : `${value.toFixed(5)}°`);

/** How a position looks on the current map: its popup and its icons. */
@Injectable({ providedIn: 'root' })
export class MapMarkerService {
  private readonly timeService = inject(TimeService);
  private readonly lightConditionIcons = new Map<string, L.Icon>();
  private map?: L.Map;

  popupCustomizer?: PopupCustomizer;

  initialize(map: L.Map | undefined): void {
    this.map = map;
  }

  markerPopup(name: string | undefined, position: PositionDto): string {
    const { acquisitionTime, altitude } = position;
    // The order of the keys is the order of the lines. A joined track may carry longitude 181,
    // which `nearestLongitude` turns back into -179 for reading.
    const lines = {
      'Name:': name,
      'Collar ID:': position.idDevice,
      'Status:': Translator.mortalityStatusShort(position.mortalityStatus),
      'UTC:': Translator.utcDate(acquisitionTime),
      ...(this.timeService.shouldShowLocalTime() && {
        'LMT:': Translator.lmtDate(acquisitionTime, this.timeService.userPreferences()),
      }),
      'Lat:': degrees(position.latitude),
      'Lon:': degrees(position.longitude == null ? undefined : nearestLongitude(position.longitude)),
      'Height:': altitude == null ? 'N/A' : `${altitude}m`,
    };
    const html = Object.entries(lines)
      .map(([label, value]) => `<b>${label}</b> ${escapeHtml(String(value ?? ''))}`)
      .join('<br>');
    // An empty string from the customizer counts as its answer; the plain HTML stands in only for
    // null or undefined.
    return this.popupCustomizer?.(position, html) ?? html;
  }

  getAllIconSizes(): MarkerIconSizes {
    return iconSizesAt(this.map?.getZoom());
  }

  createColoredSvgIcon(svg: string, color: string | undefined): L.Icon {
    return L.icon({ iconUrl: speciesIconAddress(svg, color), iconSize: this.getAllIconSizes().speciesIcon });
  }

  lightConditionIcon(condition: ShownLightCondition, sizes: MarkerIconSizes): L.Icon {
    const iconSize = sizes[`lightCondition_${condition}`];
    // Only the width enters the key, so two sizes of one condition must not differ in height
    // alone. Callers share the icon and must not change its options.
    const key = `${condition} ${iconSize[0]}`;
    const icon = this.lightConditionIcons.get(key) ?? L.icon({ iconUrl: lightConditionIconPaths[condition], iconSize });
    this.lightConditionIcons.set(key, icon);
    return icon;
  }
}
