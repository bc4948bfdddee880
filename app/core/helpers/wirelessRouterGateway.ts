/** The one gateway model with radios of its own, shown as a wireless router. */
export const WIRELESS_ROUTER_GATEWAY_MODEL = 'VU60W';
