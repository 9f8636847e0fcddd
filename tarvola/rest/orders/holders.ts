/*
 * Gathers the order service's api classes, back-office and customer alike, behind one injectable
 * holder. A caller injects All and reaches each client under its class name.
 */
import { Injectable } from '@angular/core';
import { holderOf } from '../frame/holder';
import { AdminOrderItemConfigurations, ConfigTemplatesAdmin, OrderDeviceAllocationAdmin } from './admin-order-items';
import { AdminOrders, BffAdminPyxWeb } from './admin-orders';
import { RmaAdmin } from './admin-returns';
import { AdminFailedNotifications, System, Users } from './admin-service';
import {
  BffPyxWeb,
  ConfigTemplatesCustomer,
  MeUser,
  OrderItemConfigurations,
  OrderItemDevices,
  OrderItems,
  Orders,
  RmaCustomer,
} from './customer';

/**
 * The shorthand properties make each key equal to its class name, so renaming a class also renames
 * the member that callers use.
 */
@Injectable({ providedIn: 'root' })
export class All extends holderOf({
  AdminFailedNotifications,
  AdminOrderItemConfigurations,
  AdminOrders,
  BffAdminPyxWeb,
  BffPyxWeb,
  ConfigTemplatesAdmin,
  ConfigTemplatesCustomer,
  MeUser,
  OrderDeviceAllocationAdmin,
  OrderItemConfigurations,
  OrderItemDevices,
  OrderItems,
  Orders,
  RmaAdmin,
  RmaCustomer,
  System,
  Users,
}) {}
