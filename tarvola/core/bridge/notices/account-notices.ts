/*
 * Holds the notice texts for account settings, forwarding services, notifications and API keys.
 * noticeFor finds a rule by bridge group and channel name, and calls it with the failure message,
 * or with undefined after a success. An undefined success text makes a channel succeed quietly,
 * while silent also hides its failures.
 */
import { type NoticeRules, silent, texts } from './notice-rule';

/**
 * Group and channel names must match the bridge's exactly, because the lookup is by string; a
 * channel without an entry shows failures in the shell's own words. customMessages merges the rule
 * objects with a shallow spread, so a group that also appeared in a later object would lose all
 * its rules from here.
 */
export const accountNotices: NoticeRules = {
  user: { setPreferences: texts('Updated preferences successfully.', 'Failed to update preferences.') },
  movebank: {
    set: texts('Set movebank username successfully.', 'Failed to set movebank username.'),
    update: texts('Updated movebank username successfully.', 'Failed to update movebank username.'),
    delete: texts('Removed movebank username successfully.', 'Failed to remove movebank username.'),
    addDevices: texts('Added movebank forwarding successfully.', 'Failed to add movebank forwarding.'),
    removeDevices: texts('Removed movebank forwarding successfully.', 'Failed to remove movebank forwarding.'),
    syncDevices: texts(undefined, 'Failed to synchronize with movebank.'),
  },
  esri: {
    changeEsriProjectUrl: texts('Changed esri forwarding successfully.', 'Failed to change esri forwarding.'),
    addEsriProject: texts('Added esri forwarding successfully.', 'Failed to add esri forwarding.'),
    deleteEsriProject: texts('Removed esri forwarding successfully.', 'Failed to remove esri forwarding.'),
  },
  esriIdentity: {
    authorize: silent,
    exchange: silent,
    getSession: silent,
    deleteSession: silent,
    getAccessToken: silent,
  },
  notification: {
    addAddress: texts('Added address successfully.', 'Failed to add address.'),
    addRule: texts(undefined, 'Failed to add notification rule.'),
    deleteRule: texts('Deleted notification rule successfully.', 'Failed to delete notification rule.'),
    deleteRules: texts('Deleted notification rules successfully.', 'Failed to delete notification rules.'),
  },
  apiKeys: {
    getAllApiKeys: texts(undefined, 'Failed to load API tokens.'),
    createApiKey: texts('API token created.', 'Failed to create API token.'),
    revokeApiKey: texts('API token deleted.', 'Failed to delete API token.'),
  },
};
