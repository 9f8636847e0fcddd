/*
 * Describes operations by hand in the shape the registry expects: an owner that supplies the base
 * path and a table of operations. The registry merges them with the real clients' classes, and
 * their keys become part of the operation names.
 */
import { apiPackage } from '../frame/api-package';
import { get, put } from '../frame/operation';

// These services have no client in the pages; the registry knows their operations all the same.
const wildlifePackage = apiPackage('/wildlife');
const selectionPackage = apiPackage('/selection');

export const httpApi = {
  CurrentMaxId: { owner: wildlifePackage, operations: { getCurrentMaxId: get('/current-max-id') } },
};

/**
 * Reading and setting share a path and differ in the method. Selection's path is a lone slash, so
 * its full path is /selection/ with the slash at the end.
 */
export const selectionApi = {
  GroupSelection: {
    owner: selectionPackage,
    operations: {
      getSelectedAnimalGroupId: get('/groups/animal-group'),
      getSelectedCollarGroupId: get('/groups/collar-group'),
      setSelectedAnimalGroupId: put('/groups/animal-group'),
      setSelectedCollarGroupId: put('/groups/collar-group'),
    },
  },
  Selection: { owner: selectionPackage, operations: { getUserSelection: get('/') } },
  TreeviewSelection: {
    owner: selectionPackage,
    operations: {
      getSelectedNodes: get('/treeview/nodes'),
      getSelectedTreeviewTab: get('/treeview/tab'),
      setSelectedTreeviewTab: put('/treeview/tab'),
      setTreeviewSelection: put('/treeview/nodes'),
    },
  },
};
