import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { type DimensionValue, StyleSheet, View } from 'react-native';
import { WebView, type WebViewHandle } from '#/platform/webView';
import { fill } from '../theme';
import { type ChartOption, chartInitScript, chartPage, chartScripts, readChartMessage } from './chartPage';
import { type Speech, speechOfOption } from './figures';
import { Spoken } from './Spoken';

export type EchartsRef = {
  /** `notMerge`: replaces the option; `lazyUpdate`: the page may draw later. */
  setOption: (option: ChartOption, notMerge?: boolean, lazyUpdate?: boolean) => void;
  clear: () => void;
  /** Passes the picture as a data address, or null if there is none. */
  getImage: (callback: (image: string | null) => void) => void;
};

type Props = {
  ref?: Ref<EchartsRef>;
  option?: ChartOption;
  width?: DimensionValue;
  height?: number;
  backgroundColor?: string;
  /** Shown until the chart is drawn. */
  renderLoading?: () => ReactNode;
  onPress?: (details: unknown) => void;
  /** By default, the latest and highest values in `option`. */
  speech?: Speech;
};

let builtPage: string | undefined;

/** Builds the page with the first chart, because it contains a whole library. */
const useChartPage = () => {
  const [html, setHtml] = useState(builtPage);
  useEffect(() => {
    if (builtPage) return;
    let isClosed = false;
    import('./chartLibrary.json').then(({ text }) => {
      builtPage ??= chartPage(text);
      if (!isClosed) setHtml(builtPage);
    });
    return () => {
      isClosed = true;
    };
  }, []);
  return html;
};

/**
 * Shows a chart that a web page within the application draws, also without the Internet. Through `ref` its owner can
 * change the chart, clear it or get a picture of it.
 */
export function Echarts(props: Props) {
  const { ref, option = {}, width, height = 400, backgroundColor = '#00000000', renderLoading, onPress } = props;
  const { speech = speechOfOption(option) } = props;
  const html = useChartPage();
  const view = useRef<WebViewHandle>(null);
  const takeImage = useRef<(image: string | null) => void>(() => {});
  const [hasLoaded, setLoaded] = useState(false);

  const run = (script: string) => view.current?.injectJavaScript(script);
  const setOption: EchartsRef['setOption'] = (newOption, notMerge = false, lazyUpdate = false) =>
    run(chartScripts.setOption(newOption, notMerge, lazyUpdate));
  useImperativeHandle(ref, () => ({
    setOption,
    clear: () => run(chartScripts.clear),
    getImage: (callback) => {
      takeImage.current = callback;
      run(chartScripts.getImage);
    },
  }));

  // The page draws the first option itself when it loads. Later renders send it the current one.
  const hasPage = useRef(false);
  useEffect(() => {
    if (hasPage.current) setOption(option);
    else hasPage.current = !!html;
  });

  const readMessage = (text: string) => {
    const message = readChartMessage(text);
    if (message && 'press' in message) onPress?.(message.press);
    else if (message) takeImage.current(message.image);
  };

  return (
    <View style={[styles.row, { width }]}>
      <Spoken
        speech={speech}
        onMoment={(moment) => run(chartScripts.showTip(moment))}
        style={[styles.chart, { height }]}
      >
        <View aria-hidden style={styles.chart}>
          {html ? (
            <WebView
              ref={view}
              source={{ html }}
              backgroundColor={backgroundColor}
              scrollEnabled={false}
              injectedJavaScript={chartInitScript(option)}
              onLoadEnd={() => setLoaded(true)}
              onMessage={readMessage}
            />
          ) : null}
        </View>
        {hasLoaded ? null : <View style={[fill, { backgroundColor }]}>{renderLoading?.()}</View>}
      </Spoken>
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' }, chart: { flex: 1 } });
