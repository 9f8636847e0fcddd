/*
 * Joins the two API classes of this package into one injectable through `holderOf`.
 */
import { Injectable } from '@angular/core';
import { holderOf } from '../frame/holder';
import { ProductionTestFiles, TolvenarGeneratedScheduleFiles } from './production-files';

@Injectable({ providedIn: 'root' })
export class All extends holderOf({ TolvenarGeneratedScheduleFiles, ProductionTestFiles }) {}
