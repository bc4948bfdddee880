/** Paths of the devices' web API; the transport puts the session in place of "{sid}". */
export const kestroPath = { quickset: '/cgi-bin/luci/api/cmd?auth={sid}' };
