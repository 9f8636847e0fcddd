import { Injectable } from '@angular/core';
import { apiClass } from '../frame/api-class';
import { holderOf } from '../frame/holder';
import { permissionRequestOperations } from './item-operations';
import { userPackage } from './package';

@Injectable({ providedIn: 'root' })
class AnimalGroupRequests extends apiClass(userPackage, permissionRequestOperations('/animals/groups')) {}

@Injectable({ providedIn: 'root' })
class CollarGroupRequests extends apiClass(userPackage, permissionRequestOperations('/collars/groups')) {}

@Injectable({ providedIn: 'root' })
class TrapGroupRequests extends apiClass(userPackage, permissionRequestOperations('/traps/groups')) {}

/** The requests for a role on a group. The class of its members would take the group's number for one of theirs. */
@Injectable({ providedIn: 'root' })
export class GroupRequests extends holderOf({
  animalGroup: AnimalGroupRequests,
  collarGroup: CollarGroupRequests,
  trapGroup: TrapGroupRequests,
}) {}
