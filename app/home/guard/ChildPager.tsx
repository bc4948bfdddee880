import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { whenVisible } from '#/components/kit/whenVisible';
import { Pager } from '#/components/screen/Pager';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { sameMac } from '#/core/helpers/mac';
import { clientName } from '#/core/helpers/staInfo';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ChildCard } from './ChildCard';

type Props = {
  network: NetworkRecord;
  guardedClients: AclStaInfo[];
  /** The same clients with what they used today, once that is known. */
  usage?: AclStaInfo[];
  currentPage: number;
  onTurn: (page: number) => void;
  onEnded: () => void;
};

/**
 * Shows a card for each child's device. If there are several, the user turns the pages, or taps the dot of a device.
 */
export function ChildPager({ network, guardedClients, usage = [], currentPage, onTurn, onEnded }: Props) {
  const [width, setWidth] = useState(0);
  const cards = guardedClients.map((client) => {
    const { onlineInfo, nowAppGroup } = usage.find(({ mac }) => sameMac(mac, client.mac)) ?? client;
    const clientWithUsage = { ...client, onlineInfo, nowAppGroup };
    return <ChildCard key={client.mac} {...{ network, onEnded }} client={clientWithUsage} showsUsage />;
  });
  const hasPages = cards.length > 1;
  return (
    <View onLayout={whenVisible((layout) => setWidth(layout.width))}>
      {hasPages && width ? (
        <Pager key={cards.length} width={width} page={currentPage} onPage={onTurn} style={styles.pages}>
          {cards}
        </Pager>
      ) : (
        // Until the width is known, this card keeps what is below in its place.
        cards[currentPage]
      )}
      {hasPages ? (
        <View role="tablist" style={styles.dots}>
          {guardedClients.map((client, page) => (
            <Press
              key={client.mac}
              role="tab"
              aria-selected={page === currentPage}
              aria-label={clientName(client)}
              reach={10}
              onPress={() => onTurn(page)}
              style={[styles.dot, page === currentPage && styles.here]}
            />
          ))}
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  pages: { flexGrow: 0 },
  dots: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: space.l, paddingTop: space.m },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: Colors.text4 },
  here: { width: 24, backgroundColor: Colors.primary5 },
});
