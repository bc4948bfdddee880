/*
 * Puts the monitoring charts on one page and holds the single focus that they share. A chart
 * reports a touch through `onFocus`, which turns the position on the chart into one on the page.
 * From there `focusOf` hands the focus back to the chart it came from, and the label is drawn
 * above the cards at that point. The device counts come from the network's state, with the stored
 * ones as a substitute, while the experience chart reads its own data.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { usePageWidth } from '#/components/pageWidth';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useNetworkState, useRenewal } from '../../networkPage/networkState';
import type { Focus, OnFocus } from './focus';
import { MonitorDeviceInfo } from './MonitorDeviceInfo';
import { MonitorStaExperience } from './MonitorStaExperience';

/** What the user has touched on a chart, with its position on the page. */
type PageFocus = { kind: Parameters<OnFocus>[0]; focus: Focus; left: number; top: number };

/**
 * Both the style of the label and the choice of its side use this width, so they can't drift
 * apart.
 */
const LABEL_WIDTH = 160;
const GAP = 12;

/**
 * Shows in charts how many devices are online, and how well the network serves its clients. A touch on a chart shows
 * the values there, beside the finger.
 */
export default function NetMonitoring({ route }: ScreenProps<'NetMonitoring'>) {
  const { network, fromNimbo } = route.params;
  const t = I18n.t;
  useHeader({ title: t('toolkit.netMonitoring'), subtitle: network.networkName });
  const width = usePageWidth();
  // The label is positioned inside this view, and charts are measured against it. It has
  // `collapsable={false}` because Android may otherwise drop a view that only does layout, and
  // then there would be nothing to measure against.
  const page = useRef<View>(null);
  const [pageFocus, setPageFocus] = useState<PageFocus>();
  const { query, counts, storedCounts } = useNetworkState(network, fromNimbo);
  useRenewal(network, fromNimbo);
  const { error, isFetching } = query;
  // A first read that is still running without an error is not outdated: there are no counts yet,
  // and the skeleton shows. Once it has failed or stopped without counts, the stored ones take
  // over.
  const isOutdated = !counts && (!!error || !isFetching);
  // Stored counts also hide the error from `Reading` below, so they appear with a notice above
  // them. Without stored counts, `Reading` gets the error.
  const devices = isOutdated ? storedCounts : counts;

  const onFocus: OnFocus = (kind, focus, chart) => {
    // A call without a focus clears the label, whichever chart had it. `MonitorStaExperience`
    // relies on this when the day or the band changes.
    if (!focus || !chart || !page.current) return setPageFocus(undefined);
    // `measureLayout` answers through a callback with the chart's offset in the page. A chart at x
    // 20 that is touched at its own x 130 gives `left` 150.
    chart.measureLayout(page.current, (x, y) => setPageFocus({ kind, focus, left: x + focus.x, top: y + focus.y }));
  };
  // A chart gets `undefined` while another one has the focus, so only one is highlighted at a
  // time.
  const focusOf = (kind: PageFocus['kind']) => (pageFocus?.kind === kind ? pageFocus.focus : undefined);
  // Beside the finger, on the side that has room.
  const labelOffset = (fingerOffset: number) => {
    // The page has a padding of `space.m` on both sides, which the cards can't use. If 360 remain,
    // a finger at 150 needs 150 + 12 + 160 = 322, so the label fits on its right and starts at
    // 162.
    const hasRoom = fingerOffset + GAP + LABEL_WIDTH <= width - 2 * space.m;
    // A finger at 250 would need 422 of 360, so the label goes to the left and starts at 250 - 160
    // - 12 = 78. On a narrow page this could fall below 0, where the label would be cut off, so it
    // stops at the edge.
    return hasRoom ? fingerOffset + GAP : Math.max(0, fingerOffset - LABEL_WIDTH - GAP);
  };
  return (
    <Screen style={styles.page}>
      <View ref={page} collapsable={false} style={styles.cards}>
        {isOutdated && devices ? (
          <LateNotice text={t('NetInfoDetail.notNow')} {...recoveryAction(error, query.refetch, fromNimbo)} />
        ) : null}
        <Reading
          query={{ ...query, data: devices, error: devices ? undefined : error }}
          loading={<Skeleton kind="block" />}
          failure={t('domain.getTopoFailed')}
        >
          {({ onlineCount, totalCount }) => (
            <MonitorDeviceInfo
              data={{ jsonBuildDevCount: { onlineDevCount: onlineCount, totalDevCount: totalCount } }}
              focusData={focusOf('deviceInfo')}
              onFocus={onFocus}
            />
          )}
        </Reading>
        <MonitorStaExperience network={network} focusData={focusOf('staExperience')} onFocus={onFocus} />
        {pageFocus ? (
          <View pointerEvents="none" style={[styles.label, { left: labelOffset(pageFocus.left), top: pageFocus.top }]}>
            {pageFocus.focus.labelElement ?? <Text style={type.note}>{pageFocus.focus.label}</Text>}
          </View>
        ) : null}
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: space.m },
  cards: { gap: space.m },
  label: {
    position: 'absolute',
    width: LABEL_WIDTH,
    padding: space.s,
    borderRadius: radius.input,
    backgroundColor: Colors.bg3,
    ...shadow.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.line1,
  },
});
