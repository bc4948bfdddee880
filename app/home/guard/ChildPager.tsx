import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Press } from '#/components/kit/Press';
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
  guarded: AclStaInfo[];
  /** The same clients with what they used today, once that is known. */
  usage?: AclStaInfo[];
  at: number;
  onTurn: (page: number) => void;
  onEnded: () => void;
};

export function ChildPager({ network, guarded, usage = [], at, onTurn, onEnded }: Props) {
  const [width, setWidth] = useState(0);
  const cards = guarded.map((client) => {
    const { onlineInfo, nowAppGroup } = usage.find(({ mac }) => sameMac(mac, client.mac)) ?? client;
    return <ChildCard key={client.mac} {...{ network, onEnded }} client={{ ...client, onlineInfo, nowAppGroup }} />;
  });
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {cards.length < 2 ? (
        cards
      ) : width ? (
        <Pager key={cards.length} width={width} page={at} onPage={onTurn} style={styles.pages}>
          {cards}
        </Pager>
      ) : null}
      {cards.length > 1 ? (
        <View role="tablist" style={styles.dots}>
          {guarded.map((client, page) => (
            <Press
              key={client.mac}
              role="tab"
              aria-selected={page === at}
              aria-label={clientName(client)}
              reach={10}
              onPress={() => onTurn(page)}
              style={[styles.dot, page === at && styles.here]}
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
