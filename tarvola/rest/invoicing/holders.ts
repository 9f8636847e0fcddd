/*
 * Gathers the seven invoicing classes into one injectable that is provided in root, built from
 * them by `holderOf`.
 */
import { Injectable } from '@angular/core';
import { holderOf } from '../frame/holder';
import { Article, Contact, Country, Customer, Invoice, Schriftverkehr, Warenpositionen } from './invoicing';

@Injectable({ providedIn: 'root' })
export class All extends holderOf({ Article, Contact, Country, Customer, Invoice, Schriftverkehr, Warenpositionen }) {}
