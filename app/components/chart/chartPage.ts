import { Colors } from '#/core/constants/Colors';
import { numberSigns } from '#/core/text/I18n';
import { scriptText } from '../web/scriptText';
import { CHART_FONT } from './axisStyle';

/** A chart's description in the library's format. */
export type ChartOption = object;

/** Defaults for all charts. Tips aren't HTML, because they contain names of networks. */
const look = {
  color: [Colors.primary5, Colors.success5, '#E09A2B', Colors.danger5, '#7A5AE0', '#1A9BA8'],
  textStyle: { fontFamily: CHART_FONT, color: Colors.text2 },
  tooltip: {
    renderMode: 'richText',
    confine: true,
    borderWidth: 0,
    backgroundColor: Colors.text1,
    textStyle: { color: Colors.white, fontSize: 12 },
  },
  categoryAxis: {
    axisLine: { lineStyle: { color: Colors.line1 } },
    axisTick: { show: false },
    axisLabel: { color: Colors.text2, fontSize: 10 },
  },
  valueAxis: {
    splitLine: { lineStyle: { color: Colors.line2 } },
    axisLabel: { color: Colors.text2, fontSize: 10 },
    nameTextStyle: { color: Colors.text2, fontSize: 10 },
  },
};

/**
 * Returns the web page that draws a chart. `library`: the source of the chart library. The page's function `chart()`
 * returns the chart.
 */
export const chartPage = (library: string) => `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, minimum-scale=1, maximum-scale=3, user-scalable=no">
<style>html, body { width: 100%; height: 100%; margin: 0; padding: 0; background: transparent } #main { height: 100% }</style>
<script>${library}</script>
</head>
<body>
<div id="main"></div>
<script>
const main = document.getElementById('main');
// The library writes numbers as in English; the signs of the language come with each option.
let signs = ['.', ','];
const numberText = (value) => echarts.format.addCommas(value).replace(/[.,]/g, (sign) => signs['.,'.indexOf(sign)]);
const look = ${scriptText(look)};
look.valueAxis.axisLabel.formatter = numberText;
look.tooltip.valueFormatter = (value) => [value].flat().map(numberText).join('  ');
// In a tip the library writes names as for HTML, which our tips are not: "R&D" would read "R&amp;D".
const fillTips = (option) => {
  for (const part of [option, ...[option.series ?? []].flat()]) {
    const words = part?.tooltip?.formatter;
    if (typeof words === 'string') part.tooltip.formatter = (values) => echarts.format.formatTpl(words, values);
  }
  return option;
};
const createChart = () => {
  const newChart = echarts.init(main, look);
  const draw = newChart.setOption.bind(newChart);
  newChart.setOption = (option, ...how) => draw(fillTips(option), ...how);
  return newChart;
};
const chart = () => echarts.getInstanceByDom(main) ?? createChart();
const tell = (types, payload) => ReactNativeWebView.postMessage(JSON.stringify({ types, payload }));
addEventListener('resize', () => chart().resize());
</script>
</body>
</html>`;

/** Makes a script do nothing before the page has loaded: the page then draws the latest option itself. */
const whenLoaded = (script: string) => `if (typeof chart === 'function') { ${script} }`;

const signsScript = () => `signs = ${scriptText(numberSigns())};`;

export const chartInitScript = (option: ChartOption) => `
${signsScript()}
chart().setOption(${scriptText(option)});
chart().on('click', ({ componentType, seriesName, seriesIndex, name, dataIndex, value }) =>
  tell('ON_PRESS', JSON.stringify({ componentType, seriesName, seriesIndex, name, dataIndex, value })));`;

export const chartScripts = {
  setOption: (option: ChartOption, notMerge: boolean, lazyUpdate: boolean) =>
    whenLoaded(`${signsScript()} chart().setOption(${scriptText(option)}, ${notMerge}, ${lazyUpdate});`),
  clear: whenLoaded('chart().clear();'),
  /** Shows the tip as a touch at that moment would. Series with a gap there are left out. */
  showTip: (index: number) =>
    whenLoaded(`chart().getOption().series.forEach((_, seriesIndex) =>
      chart().dispatchAction({ type: 'showTip', seriesIndex, dataIndex: ${index} }));`),
  getImage: whenLoaded(`tell('GET_IMAGE', chart().getDataURL());`),
};

/** Reads a message of the page; returns null for any other text. */
export const readChartMessage = (text: string): { press: unknown } | { image: string | null } | null => {
  try {
    const { types, payload } = JSON.parse(text);
    if (types === 'ON_PRESS') return { press: JSON.parse(payload) };
    if (types === 'GET_IMAGE') return { image: payload || null };
  } catch {
    // not one of the page's messages
  }
  return null;
};
