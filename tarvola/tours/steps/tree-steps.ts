/*
 * Provides the steps on the selection tree that several pages share, worded for what the selection
 * fills. The result keeps its exact keys, so a caller can pick single steps by name and the type
 * checker catches a wrong one.
 */
import type { TourStep } from '../guide/tour-steps';
import { expandTreeviewSelectAll } from '../tour-actions';

/**
 * Positions count from 1: collars are the first tab, animals the second.
 */
const sidebarTab = (position: number) => `.left-sidebar [role="tab"]:nth-of-type(${position})`;

/** The steps on the selection tree of a page; `view` names what the selection fills. */
export const treeSteps = (view: string) =>
  ({
    collars: {
      target: sidebarTab(1),
      title: 'Collars',
      text: `Tick collars by their id, or whole groups, to bring their positions into ${view}.`,
      side: 'right',
    },
    selectAll: {
      target: '#treeview-select-all',
      title: 'Select All',
      text: `Tick this box for all collars, or expand it to pick single ones for ${view}.`,
      side: 'right',
      onArrival: expandTreeviewSelectAll,
    },
    animals: {
      target: sidebarTab(2),
      title: 'Animals',
      text: `Find animals by name, species or group, and tick those that you want in ${view}.`,
      side: 'right',
    },
  }) satisfies Record<string, TourStep>;
