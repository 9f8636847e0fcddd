/*
 * Offers the package's one API class through an injectable holder, built from the exported class
 * map.
 */
import { Injectable } from '@angular/core';
import { holderOf } from '../frame/holder';
import { WildlifeEventUpload } from './wildlife-event-upload';

export const apiClasses = { WildlifeEventUpload };

@Injectable({ providedIn: 'root' })
export class All extends holderOf(apiClasses) {}
