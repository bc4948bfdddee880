/** How a list of banners is shown. */
export const displayModeObj = { rotation: 'rotation', listing: 'listing' } as const;
