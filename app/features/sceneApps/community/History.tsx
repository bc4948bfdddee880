import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { LongList } from '#/components/screen/LongList';
import { PagesEnd } from '#/components/screen/PagesEnd';
import { Reading } from '#/components/screen/Reading';
import { RowsTitle } from '#/components/screen/RowsTitle';
import { Screen } from '#/components/screen/Screen';
import { radius, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { usePages } from '#/core/usePages';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CommunityDevice, CommunityEvent, CommunityKind } from '#/services/cloud/smartCommunity';
import { communityKey } from './community';
import { deviceState } from './deviceState';
import { readHistory } from './itemHistory';
import { timeOf } from './timeOf';

/** Draws an event of the history: the state that the device changed to, and when. A line leads on to the next event. */
const Event = ({ status, time, isLast }: CommunityEvent & { isLast: boolean }) => {
  const { tone, name } = deviceState({ onlineStatus: status });
  return (
    <View style={styles.event}>
      <View style={styles.line}>
        <View style={[styles.dot, { backgroundColor: tones[tone].text }]} />
        {isLast ? null : <View style={styles.thread} />}
      </View>
      <View style={styles.words}>
        <Text style={type.label}>{name}</Text>
        <Text style={type.note}>{timeOf(time)}</Text>
      </View>
    </View>
  );
};

type Props = {
  network: NetworkRecord;
  kind: CommunityKind;
  device: CommunityDevice;
  /** The read of `children`, which is refreshed with the history. */
  deviceQuery: { error: unknown; refetch: () => unknown };
  children: ReactNode;
};

/**
 * Lists the times when a camera, gate or door device went online and offline, the latest first. `children`: what stands
 * above the list.
 */
export function History({ network, kind, device, deviceQuery, children }: Props) {
  const t = I18n.t;
  const id = device.id ?? '';
  const pages = usePages([...communityKey(network), 'history', kind, id], {
    firstPage: 1,
    size: 20,
    read: (page, size) => readHistory(network, kind, id, page, size),
    idOf: ({ time, status }) => `${time} ${status}`,
  });
  const { data: events = [], isRefetching, isFetchNextPageError, readOn } = pages;
  // If further events can't be read, `PagesEnd` says so at the end of the list.
  const error = (isFetchNextPageError ? undefined : pages.error) ?? deviceQuery.error;
  const refetch = () => {
    void deviceQuery.refetch();
    void pages.refetch();
  };
  return (
    <Screen scroll={false}>
      <LongList
        data={events}
        keyExtractor={({ time, status }) => `${time} ${status}`}
        contentContainerStyle={styles.page}
        refreshing={isRefetching}
        onRefresh={refetch}
        onEndReachedThreshold={0.8}
        onEndReached={readOn}
        ListHeaderComponent={
          <View style={styles.above}>
            {children}
            <Reading
              query={{ ...pages, error, refetch }}
              failure={t('SmartCommunity.historyNotRead')}
              isEmpty={(list) => !list.length}
              empty={<Text style={type.note}>{t('SmartCommunity.noHistory')}</Text>}
            >
              {() => null}
            </Reading>
          </View>
        }
        ListFooterComponent={<PagesEnd pages={pages} />}
        renderItem={({ item, index }) => (
          <View style={[styles.part, !index && styles.first, index === events.length - 1 && styles.last]}>
            {index ? null : (
              <View style={styles.title}>
                <RowsTitle text={t('SmartCommunity.history')} />
              </View>
            )}
            <Event {...item} isLast={index === events.length - 1} />
          </View>
        )}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { padding: space.l },
  above: { gap: space.m, paddingBottom: space.m },
  // One card, drawn in pieces.
  part: { backgroundColor: Colors.bg3 },
  first: { borderTopLeftRadius: radius.card, borderTopRightRadius: radius.card },
  last: { borderBottomLeftRadius: radius.card, borderBottomRightRadius: radius.card },
  title: { paddingBottom: space.m },
  event: { flexDirection: 'row', gap: space.m, paddingHorizontal: space.l },
  line: { alignItems: 'center', width: 12 },
  dot: { width: 12, height: 12, marginTop: space.xs, borderRadius: 6 },
  thread: { flex: 1, width: 2, marginTop: 2, backgroundColor: Colors.line1 },
  words: { flex: 1, paddingBottom: space.l },
});
