import { parseDeviceIdList } from '#web/shared/devices/device-ids';
import { containing } from '#web/shared/format/containing';
import type { TreeNode } from './tree-selection.service';

/** The nodes whose name or id holds the text, or whose id the text lists, as in "7, 100-103". */
export function searchFilter(nodes: TreeNode[], text: string): TreeNode[] {
  if (!text) return nodes;
  const matches = containing(text);
  const listedIds = new Set(parseDeviceIdList(text));
  return nodes.filter(({ id, name }) => matches(name ?? '') || matches(String(id)) || listedIds.has(id));
}
