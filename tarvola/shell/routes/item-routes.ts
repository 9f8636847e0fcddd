/*
 * Generates the list, group and detail routes of the item kinds from `ItemTypeHelper`, so that
 * they follow its kinds. Group and detail routes also name the collections that must be resolved
 * before their page opens.
 */
import type { Routes } from '@angular/router';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { itemResolvers } from './item-entity.resolvers';
import { page, type PageName } from './pages';

type SingleKind = ReturnType<typeof ItemTypeHelper.activeSingle>[number];

/**
 * The record type demands an entry for each single kind. Drop-offs open their list page for a
 * single item too.
 */
const detailPages: Record<SingleKind, PageName> = {
  animal: 'animalDetails',
  collar: 'collarDetails',
  trap: 'trapDetails',
  dropOff: 'dropOffs',
};

export class ItemRoutes {
  static singleRoutes(): Routes {
    return ItemTypeHelper.activeSingle().map((kind) => ({
      path: ItemTypeHelper.toPathString(kind),
      title: ItemTypeHelper.toTitle(kind),
      ...page(`${kind}s`),
    }));
  }

  static groupRoutes(): Routes {
    return ItemTypeHelper.member().map((member) => {
      // For "collar" this gives "collarGroup", with the resolved data under "collargroups" and
      // "collars".
      const group = `${member}Group` as const;
      return {
        path: ItemTypeHelper.toPathString(group),
        title: ItemTypeHelper.toTitle(group),
        resolve: { [`${member}groups`]: itemResolvers[group], [`${member}s`]: itemResolvers[member] },
        ...page('groups'),
      };
    });
  }

  /** Each item answers to a singular and a plural path. */
  static singleDetailRoutes(): Routes {
    return ItemTypeHelper.activeSingle().flatMap((kind) => {
      // Cutting the last letter makes the singular, so the path must end in a plain "s":
      // "dropOffs" gives "dropOff/:id" and "dropOffs/:id".
      const plural = ItemTypeHelper.toPathString(kind);
      return [plural.slice(0, -1), plural].map((path) => ({
        path: `${path}/:id`,
        title: ItemTypeHelper.toTitle(kind),
        resolve: { [plural]: itemResolvers[kind] },
        ...page(detailPages[kind]),
      }));
    });
  }
}
