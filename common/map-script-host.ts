/** Where the map provider's script comes from, unless a deployment names another host. */
export const defaultMapScriptHost = 'https://maps.googleapis.com';
