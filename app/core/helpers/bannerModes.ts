/** How a list of banners is shown. */
export const displayModeObj = { rotation: 'rotation', listing: 'listing' } as const;

/** Where a banner's link opens: in a web view, as a screen of the application, or outside it. */
export const openModeObj = { webview: 'webview', local: 'local', outer: 'outer' } as const;
