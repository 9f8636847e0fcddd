/*
 * Describes the request for a marker icon, with the id in the path and the colour in the query;
 * the answer is read as SVG bytes, not as JSON.
 */
import { Injectable } from '@angular/core';
import { bytes } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get } from '../frame/operation';
import { int32Path, query } from '../frame/parameters';
import { webPackage } from './package';

@Injectable({ providedIn: 'root' })
export class MarkerIcon extends apiClass(webPackage, {
  getIconByIdAndColor: get('/icon/{id}', [int32Path('id'), query<string>('color')], bytes('image/svg+xml')),
}) {}
