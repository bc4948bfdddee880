export const AXIS_COLOR = '#333';

export const CHART_FONT = 'System, -apple-system, "Segoe UI", Roboto, Helvetica, Arial, sans-serif';

const font = { fill: AXIS_COLOR, fontFamily: CHART_FONT };
export const tickText = { ...font, fontSize: 8 };
export const titleText = { ...font, fontSize: 10 };
